export interface FakeWindow {
  readonly id: number
  readonly title: string
  readonly bounds: { x: number; y: number; width: number; height: number }
  readonly owner: { processId: number; name: string; path: string }
  readonly extendedStyle?: number
  readonly state?: 'hidden' | 'minimised' | 'cloaked'
  readonly kind?: string
  /** The program whose window lies inside this one. */
  readonly inside?: FakeWindow['owner']
}

/** Stands in for the module that calls Windows, with these windows open, the top one first. */
export function fakeWin32(desktop: () => { windows: readonly FakeWindow[]; front: number }) {
  const windows = () => desktop().windows
  const find = (id: number) => windows().find((window) => window.id === id)
  const owners = () => windows().flatMap(({ owner, inside }) => (inside ? [owner, inside] : [owner]))
  const write = (into: Buffer, text = '') => into.write(text, 'utf16le') / 2
  // As it stands in a program's file.
  const description = (path: string) => Buffer.from(`...FileDescription\0\0${owners().find((owner) => owner.path === path)?.name ?? ''}\0`, 'utf16le')
  const calls: Record<string, (...args: never[]) => unknown> = {
    EnumWindows: (visit: (id: number) => number) => windows().every(({ id }) => visit(id)),
    EnumChildWindows: (id: number, visit: (id: number) => number) => find(id)?.inside && visit(-id),
    GetForegroundWindow: () => desktop().front,
    IsWindowVisible: (id: number) => find(id)?.state !== 'hidden',
    IsIconic: (id: number) => find(id)?.state === 'minimised',
    GetWindowLongW: (id: number) => find(id)?.extendedStyle ?? 0,
    DwmGetWindowAttribute: (id: number, _attribute: number, value: Buffer) => value.writeInt32LE(find(id)?.state === 'cloaked' ? 2 : 0) && 0,
    GetWindowRect(id: number, edges: Buffer) {
      const { x, y, width, height } = find(id)?.bounds ?? { x: 0, y: 0, width: 0, height: 0 }
      for (const [at, edge] of [x, y, x + width, y + height].entries()) edges.writeInt32LE(edge, at * 4)
    },
    GetWindowThreadProcessId: (id: number, process: Buffer) => process.writeUInt32LE((id < 0 ? find(-id)?.inside : find(id)?.owner)?.processId ?? 0),
    GetWindowTextW: (id: number, text: Buffer) => write(text, find(id)?.title),
    GetClassNameW: (id: number, name: Buffer) => write(name, find(id)?.kind),
    OpenProcess: (_access: number, _inherit: number, process: number) => process,
    QueryFullProcessImageNameW: (process: number, _flags: number, path: Buffer, length: Buffer) =>
      length.writeUInt32LE(write(path, owners().find(({ processId }) => processId === process)?.path)),
    CloseHandle: () => 1,
    GetFileVersionInfoSizeW: (path: string) => description(path).length,
    GetFileVersionInfoW: (path: string, _unused: number, _size: number, info: Buffer) => description(path).copy(info),
  }
  return { proto() {}, load: () => ({ func: (definition: string) => calls[/(\w+)\(/.exec(definition)?.[1] ?? ''] }) }
}
