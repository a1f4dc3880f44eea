import { spawnSync } from 'node:child_process'
import { cpSync, existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { expect, test } from 'vitest'
import { APP_ID } from '../../src/main/login/login-item'
import { packaging } from './config'
import { NATIVES, SYSTEM_PACKAGES, type Target } from './natives'
import { checkRelease } from './settings'

const server = { TOVRANE_BUILD_SERVER_URL: 'wss://server.example/ws' }

test.each([
  ['no server', {}, 1],
  ['a server without encryption', { TOVRANE_BUILD_SERVER_URL: 'ws://localhost:8787/ws' }, 1],
  ['an update feed without encryption', { ...server, TOVRANE_BUILD_UPDATE_URL: 'http://updates.example' }, 1],
  ['a payment host with its scheme', { ...server, TOVRANE_BUILD_PAYMENT_HOSTS: 'https://pay.example' }, 1],
  ['two payment hosts', { ...server, TOVRANE_BUILD_PAYMENT_HOSTS: 'pay.example, money.example' }, 0],
  ['a secure server', server, 0],
])('a release with %s', (_case, env, faults) => {
  expect(checkRelease(env, 'win').faults).toHaveLength(faults)
})

test.each([
  ['mac', {}, false],
  ['win', {}, true],
  ['win', { WIN_CSC_LINK: 'certificate.pfx' }, false],
  ['win', { TOVRANE_BUILD_WIN_CERTIFICATE: 'Tovrane' }, false],
] as const)('a package for %s with %j is said to be unsigned: %s', (target, env, isSaid) => {
  expect(checkRelease(env, target).warnings.some((warning) => warning.includes('signed'))).toBe(isSaid)
})

test.skipIf(process.platform === 'darwin')('a fresh copy without packages says at once that only a Mac packages for macOS', () => {
  const folder = mkdtempSync(join(tmpdir(), 'fresh-'))
  cpSync('dev', join(folder, 'dev'), { recursive: true })
  const { stderr } = spawnSync(process.execPath, [join(folder, 'dev/tools/package.mjs'), 'mac'], { encoding: 'utf8' })
  rmSync(folder, { recursive: true })
  expect(stderr.trim()).toBe('The package for macOS can be made only on a Mac.')
})

const targets: Target[] = ['mac', 'win']

test.each(targets)('all that the packages for %s take from here is here, or is fetched', (target) => {
  const config = packaging(target, {}, 'out')
  const { mac, win, extraResources } = config
  const resources = [extraResources, mac?.extraResources].flat().map((entry) => (typeof entry === 'object' && entry ? entry.from : entry))
  const listed = [...resources, mac?.icon, win?.icon, mac?.entitlements, mac?.entitlementsInherit]
  expect(listed.filter((path) => path && !existsSync(path))).toEqual([])
  expect(NATIVES[target].filter((file) => !existsSync(`node_modules/${file}`))).toEqual([])
  const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8'))
  expect(SYSTEM_PACKAGES[target].map((name) => packages[`node_modules/${name}`]?.integrity)).not.toContain(undefined)
})

test('every installed package with a part of its own for the system is thought of', () => {
  const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8')) as {
    packages: Record<string, { hasInstallScript?: boolean; dev?: boolean; os?: string[] }>
  }
  const native = Object.entries(packages)
    .filter(([, { hasInstallScript, dev, os }]) => !dev && (hasInstallScript || os))
    .map(([path]) => path.replace('node_modules/', ''))
  expect(native.filter((name) => !KNOWN.some((known) => name.startsWith(known)))).toEqual([])
})

/** In the app with their binaries, or left out of it: config.ts says which. */
const KNOWN = ['uiohook-napi', 'get-windows', 'koffi', '@koromix/', '@nut-tree-fork/', '@img/sharp-', 'sharp', '@oxc-parser/']

test('the app calls itself as its shortcuts do', () => {
  expect(packaging('win', {}, 'out').appId).toBe(APP_ID)
})

test('the patch for the input hook of macOS fits the installed module', () => {
  const patch = resolve('build/mac-input-hook.patch')
  const { status, stdout } = spawnSync('patch', ['-p1', '-F0', '--dry-run', '-d', 'node_modules/uiohook-napi', '-i', patch], { encoding: 'utf8' })
  expect(status, stdout).toBe(0)
})
