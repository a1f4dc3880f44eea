// `npm run package`: the installers of a release, in out/package. For the system that it runs on, or for the one that
// is named: `npm run package -- win`. macOS packages only on a Mac.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { runNode } from './children.mjs'
import { installPackages, requireNode } from './prepare.mjs'
import { command, during, Plain } from './progress.mjs'

await command(async () => {
  const target = process.argv[2] ?? { darwin: 'mac', win32: 'win' }[process.platform]
  if (target !== 'mac' && target !== 'win') throw new Plain('Say for which system: npm run package -- mac, or win')
  if (target === 'mac' && process.platform !== 'darwin') throw new Plain('The package for macOS can be made only on a Mac.')
  requireNode(22, 12, 'Packaging')
  await installPackages()

  // Only now: on a fresh machine it has just come.
  const { register } = await import('tsx/esm/api')
  register()
  const { checkRelease, releaseSettings } = await import('../packaging/settings.ts')
  const { faults, warnings } = checkRelease(process.env, target)
  for (const warning of warnings) console.warn(warning)
  if (faults.length > 0) throw new Plain(faults.join('\n'))
  const { fetchNatives } = await import('../packaging/natives.ts')
  await fetchNatives(target)

  // Never what is left of another build: its addresses are written into it.
  const out = resolve('out/release')
  const { code, output } = await during('Building', () => runNode(['dev/tools/build.mjs', '--out', out], releaseSettings(process.env)))
  if (code !== 0) throw new Plain(`The build failed:\n${output}`)
  const { packaging } = await import('../packaging/config.ts')
  const { build, Platform } = await import('electron-builder')
  const { version } = JSON.parse(readFileSync('package.json', 'utf8'))
  console.log(`Packaging ${version}.`)
  const system = target === 'mac' ? Platform.MAC : Platform.WINDOWS
  await build({ targets: system.createTarget(), config: packaging(target, process.env, out), publish: 'never' })
  return 0
})
