import { createServer } from 'vite'
import { renderer } from './bundles.mjs'

/** Serves the app's pages from source, and has a window load its page anew when something in it changes. */
export async function servePages() {
  const server = await createServer({
    root: renderer,
    configFile: false,
    logLevel: 'warn',
    server: { forwardConsole: true, host: '127.0.0.1' },
  })
  await server.listen()
  return `http://127.0.0.1:${server.httpServer.address().port}`
}
