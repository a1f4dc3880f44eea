import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { pipeline, type Duplex } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { WebSocketServer, type WebSocket } from 'ws'
import { appPlatform } from './host'
import { readFolderFile, type PageSource, type Served } from './page-source'

const assets = fileURLToPath(new URL('./page/', import.meta.url))

export const desktopAddress = (port: number): string => `http://desktop.localhost:${port}/`

export interface ServedWindow {
  source: PageSource
  preload: string | null
}

/**
 * Serves the desktop's own page and those of the windows, each window as a site of its own, "w3.localhost", which gives
 * it an origin and a process of its own. Each page brings the app's page bridge before its first script, and talks back
 * over a WebSocket to the address that it came from, so that its own policy ('self') covers both.
 */
export class DesktopServer extends EventEmitter<{ connection: [site: string, socket: WebSocket, path: string]; served: [site: string] }> {
  readonly #windows = new Map<string, ServedWindow>()
  /** Keys come one at a time, as from the system: what the app puts off until after one is done before the next. */
  readonly #sockets = new WebSocketServer({ noServer: true, maxPayload: 1 << 28, allowSynchronousEvents: false })
  readonly #http = createServer((request, response) => void this.#answer(request, response))
  port = 0
  /** Until then only the browser of the desktop's own gets its page: a tab that waited would lose the desktop to that. */
  welcomesTabs = false

  /** At this port while it is free, else at another. */
  async listen(port: number): Promise<void> {
    this.#http.on('upgrade', (request, socket, head) => {
      const site = this.#siteOf(request)
      if (site === null || request.headers.origin !== `http://${request.headers.host}`) {
        // Some other web page of this machine's person, which has no business here.
        socket.destroy()
        return
      }
      // Ours has no protocol of its own. A development server's tells its page of changes.
      const source = request.headers['sec-websocket-protocol'] && this.#windows.get(site)?.source
      if (source) return passOn(request, socket, new URL(source.appAddress('/')))
      this.#sockets.handleUpgrade(request, socket, head, (connection) => this.emit('connection', site, connection, request.url ?? ''))
    })
    await this.#take(port).catch(() => this.#take(0))
    this.port = (this.#http.address() as AddressInfo).port
  }

  #take(port: number): Promise<void> {
    return new Promise((resolve, reject) => {
      this.#http.once('error', reject)
      this.#http.listen(port, '127.0.0.1', resolve)
    })
  }

  address(site: string, path = '/'): string {
    return `http://${site}.localhost:${this.port}${path}`
  }

  serve(site: string, window: ServedWindow): void {
    this.#windows.set(site, window)
  }

  forget(site: string): void {
    this.#windows.delete(site)
  }

  close(): void {
    for (const socket of this.#sockets.clients) socket.terminate()
    this.#http.close()
    this.#http.closeAllConnections()
  }

  /** A name that somebody made point to this machine is not ours, or any web page could read the desktop through it. */
  #siteOf(request: IncomingMessage): string | null {
    return new RegExp(`^([a-z0-9]+)\\.localhost:${this.port}$`).exec(request.headers.host ?? '')?.[1] ?? null
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const site = this.#siteOf(request)
    const url = request.url ?? '/'
    const served = site === null ? null : await this.#read(site, url).catch(() => null)
    if (!served) {
      response.writeHead(404).end()
      return
    }
    const mayFrame = site === 'desktop' ? "'none'" : this.address('desktop', '')
    response.writeHead(200, {
      'content-type': served.type,
      'cache-control': 'no-store',
      'content-security-policy': `frame-ancestors ${mayFrame}`,
    })
    response.end(served.body)
  }

  async #read(site: string, url: string): Promise<Served | null> {
    const path = url.replace(/[?#].*$/s, '')
    const window = this.#windows.get(site)
    // The desktop itself and the sample windows.
    if (!window && path === '/') return this.welcomesTabs || url === '/?own' ? readFolderFile(assets, '/desktop.html') : null
    if (!window) return readFolderFile(assets, path)
    if (path === '/__preload.js') return { type: 'text/javascript; charset=utf-8', body: Buffer.from(preloadScript(window.preload)) }
    const served = await window.source.read(url)
    if (!served?.type.startsWith('text/html')) return served
    this.emit('served', site)
    const html = served.body.toString().replace(/^(\s*<!doctype[^>]*>)?/i, '$&<script src="/__preload.js"></script>')
    return { type: served.type, body: Buffer.from(html) }
  }
}

/** Has the page talk with whoever serves it as if there were nobody between them. */
function passOn({ url, rawHeaders }: IncomingMessage, socket: Duplex, { hostname, port }: URL): void {
  const server = connect(Number(port), hostname)
  const headers = rawHeaders.map((text, at) => text + (at % 2 === 0 ? ': ' : '\r\n'))
  server.write(`GET ${url} HTTP/1.1\r\n${headers.join('')}\r\n`)
  pipeline(socket, server, socket, () => {})
}

/** Both run in one function, so that the page finds nothing of them but what the preload exposes. */
function preloadScript(preload: string | null): string {
  const frame = readFileSync(`${assets}frame.js`, 'utf8')
  const app = preload === null ? '' : readFileSync(preload, 'utf8')
  return `(() => {\n${frame}\ndesktopFrame.runPreload('${appPlatform}', function (require, module, exports, process) {\n${app}\n})\n})()`
}
