// What every command needs before its own work: the packages, a browser for the practice desktop, a build. It runs on a
// machine that has nothing but Node, and skips what is done.
import { accessSync, constants, existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from '../desktop/computer/find-browser.mjs'
import { run, runNode } from './children.mjs'
import { buildMacHook } from './mac-hook.mjs'
import { during, Plain, seconds } from './progress.mjs'

// Every command works from the root, wherever it was called.
process.chdir(fileURLToPath(new URL('../..', import.meta.url)))

// Where the practice desktop stands in for it, merely importing Electron must not download it.
export const usesElectron = process.platform === 'darwin' || process.platform === 'win32'
if (!usesElectron) process.env.ELECTRON_OVERRIDE_DIST_PATH = '/nonexistent'

export function requireNode(major, minor, why) {
  const [haveMajor, haveMinor] = process.versions.node.split('.').map(Number)
  if (haveMajor > major || (haveMajor === major && haveMinor >= minor)) return
  throw new Plain(`${why} needs Node ${major}.${minor} or newer, and this is Node ${process.versions.node}: https://nodejs.org`)
}

/** What the app needs of this machine, before anything is installed here: Node and, in place of Electron, a browser. */
export async function prepareMachine() {
  for (const folder of ['.', 'node_modules', 'out', '.cache'].filter(existsSync)) requireWritable(resolve(folder))
  if (usesElectron) return requireNode(22, 12, 'Electron')
  requireNode(20, 19, 'Tovrane')
  await prepareBrowser()
}

function requireWritable(folder) {
  try {
    accessSync(folder, constants.W_OK)
  } catch {
    throw new Plain(`Cannot write to ${folder}. After a start as root it belongs to root.`)
  }
}

export async function installPackages() {
  requireNode(20, 19, 'Tovrane')
  if (!packagesMatch()) await installAll()
  if (process.platform !== 'darwin') return
  const fault = await during('Building the input hook', buildMacHook)
  if (fault) console.warn(`While Tovrane runs, typing in every app may stutter: the input hook was not built for macOS.\n${fault}`)
}

async function installAll() {
  const started = performance.now()
  console.log('Installing packages, for about half a minute.')
  await during('Installing', async () => {
    const noNetwork = await whyNoRegistry()
    const source = noNetwork === null ? '--prefer-offline' : '--offline'
    const { code, output } = await npm(['ci', '--ignore-scripts', '--no-audit', '--no-fund', source])
    if (code !== 0) throw new Plain(`The packages could not be installed: ${noNetwork ?? whyNotInstalled(output)}`)
  })
  console.log(`Installed in ${seconds(started)}.`)
}

function npm(args, options) {
  const [program, ...before] = process.env.npm_execpath ? [process.execPath, process.env.npm_execpath] : ['npm']
  return run(program, [...before, ...args, '--loglevel=error'], options)
}

const NO_WAY = /EAI_AGAIN|ENOTFOUND|ENETUNREACH|EHOSTUNREACH|ECONNREFUSED|ECONNRESET|TIMEDOUT|TIMEOUT/

/** Null when it can be reached. Asked once, since npm asks for every package by itself and takes minutes to give up. */
async function whyNoRegistry() {
  const { code, output } = await npm(['ping', '--fetch-retries=0'], { timeout: 15_000 })
  // A registry without a page for this is there all the same.
  if (code === 0 || (output !== '' && !NO_WAY.test(output))) return null
  return `the package registry cannot be reached. Is there a network, or a proxy that npm does not know of?\n\n${wordsOf(output)}`
}

/** The cause in a few words, then npm's own without its stacks. */
function whyNotInstalled(output) {
  const causes = [
    [NO_WAY, 'the connection to the package registry broke off.'],
    [/ENOSPC/, 'the disk is full.'],
    [/EROFS|EACCES|EPERM/, 'a folder cannot be written to.'],
  ]
  const cause = causes.find(([sign]) => sign.test(output))?.[1] ?? 'npm failed.'
  return `${cause}\n\n${wordsOf(output)}`
}

const wordsOf = (output) => output.split('\n').filter((line) => !/^npm error\s*(at |\w+: |\}|$)|^\s*$/.test(line)).join('\n')

/** Whether node_modules holds what the lock file asks of this machine. */
function packagesMatch() {
  const installed = packagesIn('node_modules/.package-lock.json')
  if (!installed) return false
  return Object.entries(packagesIn('package-lock.json')).every(([path, { version, optional }]) => {
    if (path === '') return true
    // Packages for other systems are optional, and stay away.
    return installed[path] ? installed[path].version === version : optional === true
  })
}

function packagesIn(lock) {
  return existsSync(lock) ? JSON.parse(readFileSync(lock, 'utf8')).packages : null
}

/** As root on Debian a command may install what it needs from the system's packages. */
const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')

function aptInstall(...packages) {
  const install = `apt-get install -qq --no-install-recommends ${packages.join(' ')}`
  return run('sh', ['-c', `apt-get update -qq && DEBIAN_FRONTEND=noninteractive ${install}`])
}

/** The proxies that the connection is tested through. Where they are missing, those tests are skipped. */
export async function prepareProxies() {
  const programs = ['tinyproxy', 'microsocks', 'openssl']
  if (!mayInstall || programs.every((program) => existsSync(`/usr/bin/${program}`))) return
  await during('Installing proxies to test with', () => aptInstall('tinyproxy-bin', 'microsocks', 'openssl'))
}

/** Finds the browser that shows the practice desktop; as root on Debian it installs one. */
export async function prepareBrowser() {
  if (findBrowser()) return
  if (mayInstall) {
    console.log("Installing Chromium from the system's packages, for a minute or two.")
    const { output } = await during('Installing Chromium', () => aptInstall('chromium'))
    if (findBrowser()) return
    console.error(output)
  }
  const asked = process.env.TOVRANE_CHROMIUM
  if (asked) throw new Plain(`TOVRANE_CHROMIUM names a browser that is not there: ${asked}`)
  throw new Plain('Tovrane needs Chromium, Chrome or Edge here, and found none. Install one, on Debian with\n  sudo apt-get install chromium')
}

/** Taken away by whatever else writes into out/. */
const STAMP = 'out/.built'

/** Builds into out/, unless what stands there was built here from the same sources and settings. */
export async function build() {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('TOVRANE_BUILD_')).join()
  const [builtAt, ...builtWith] = existsSync(STAMP) ? readFileSync(STAMP, 'utf8').split('\n') : ['0']
  if (newestChange() < Number(builtAt) && builtWith.join('\n') === settings) return
  const startedAt = Date.now()
  console.log('Building.')
  const { code, output } = await during('Building', () => runNode(['dev/tools/build.mjs']))
  if (code !== 0) throw new Plain(`The build failed:\n${output}`)
  // The time of its start: a change made during the build belongs to the next one.
  writeFileSync(STAMP, `${startedAt}\n${settings}`)
}

function newestChange() {
  const times = ['src', 'packages', 'dev'].flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((path) => statSync(`${folder}/${path}`).mtimeMs),
  )
  return Math.max(...times, statSync('package-lock.json').mtimeMs)
}
