import { execFileSync, execSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'

export type Target = 'mac' | 'win'

/** What runs on the system itself and not in Node, from packages that carry the binaries of every system. */
export const NATIVES: Record<Target, string[]> = {
  mac: [
    'uiohook-napi/prebuilds/darwin-arm64/uiohook-napi.node',
    'uiohook-napi/prebuilds/darwin-x64/uiohook-napi.node',
    '@nut-tree-fork/libnut-darwin/build/Release/libnut.node',
    'get-windows/main',
  ],
  win: [
    'uiohook-napi/prebuilds/win32-x64/uiohook-napi.node',
    '@nut-tree-fork/libnut-win32/build/Release/libnut.node',
  ],
}

/** Packages for one system each. npm installs those of the machine that it runs on, and an app for every Mac needs two. */
export const SYSTEM_PACKAGES: Record<Target, string[]> = {
  mac: ['darwin-arm64', 'darwin-x64', 'libvips-darwin-arm64', 'libvips-darwin-x64'].map((system) => `@img/sharp-${system}`),
  win: ['@img/sharp-win32-x64', '@koromix/koffi-win32-x64'],
}

/** Where they wait for the packaging. */
export const FETCHED = 'out/natives'

export function fetchNatives(target: Target): void {
  for (const name of SYSTEM_PACKAGES[target]) fetchPackage(name)
  // Every command of a Mac builds it, and says why when it cannot.
  if (target === 'mac' && !existsSync('node_modules/.mac-input-hook.patch')) throw new Error('the input hook was not built for macOS')
  for (const file of NATIVES[target]) if (!existsSync(`node_modules/${file}`)) throw new Error(`${file} is missing`)
}

/** The very package that the lock file means. */
function fetchPackage(name: string): void {
  const folder = `${FETCHED}/${name}`
  const { version, integrity } = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages[`node_modules/${name}`]
  const isHere = existsSync(folder) && JSON.parse(readFileSync(`${folder}/package.json`, 'utf8')).version === version
  if (isHere) return
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder, { recursive: true })
  const packed = execSync(`npm pack ${name}@${version} --json --pack-destination ${FETCHED}`, { encoding: 'utf8' })
  const [{ filename, integrity: got }] = JSON.parse(packed)
  if (got !== integrity) throw new Error(`${name} is not the package of the lock file`)
  execFileSync('tar', ['-xzf', `${FETCHED}/${filename}`, '-C', folder, '--strip-components=1'])
  rmSync(`${FETCHED}/${filename}`)
}
