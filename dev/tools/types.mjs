// Checks all types at once: the core with its tests, the pages, what both share, and the practice desktop from both of
// its sides, and what README.md shows. `npm run types`.
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { electronSubset } from './electron-subset.mjs'
import { installPackages } from './prepare.mjs'

const root = fileURLToPath(new URL('../..', import.meta.url))

// A pull may have brought a new one.
await installPackages()

const CHECKS = {
  'core, tools and tests': 'tsconfig.json',
  pages: 'tsconfig.pages.json',
  'shared code': 'tsconfig.shared.json',
  'core on the practice desktop': await coreOnDesktop(),
  "README's example": readmeExample(),
}

/** The core once more, where Electron's types hold only what the practice desktop can do. */
async function coreOnDesktop() {
  const folder = `${root}out/types`
  mkdirSync(folder, { recursive: true })
  writeFileSync(`${folder}/electron.d.ts`, await electronSubset(root, folder))
  const config = { extends: '../../tsconfig.json', include: ['electron.d.ts', '../../src/main'], exclude: ['../../src/**/*.test.ts'] }
  writeFileSync(`${folder}/tsconfig.json`, JSON.stringify(config))
  return 'out/types/tsconfig.json'
}

/** Each file that README.md shows, as if it stood where its first line says. */
function readmeExample() {
  const folder = `${root}out/types/readme`
  rmSync(folder, { recursive: true, force: true })
  const put = (path, text) => {
    mkdirSync(dirname(`${folder}/${path}`), { recursive: true })
    writeFileSync(`${folder}/${path}`, text)
  }
  const shown = [...readFileSync(`${root}README.md`, 'utf8').matchAll(/^```tsx?\n\/\/ (\S+)\n(.*?)^```/gms)]
  for (const [, path, text] of shown) put(path, text)
  put('texts.ts', "export * from '../../../packages/i18n/src'\nexport { tips } from './packages/i18n/src/tips'\n")
  const compilerOptions = {
    types: ['node', 'vite/client'],
    rootDirs: ['.', '../../..'],
    paths: { '@tovrane/i18n': ['./texts.ts'] },
  }
  put('tsconfig.json', JSON.stringify({ extends: '../../../tsconfig.json', compilerOptions, include: ['src', 'packages'], exclude: [] }))
  return 'out/types/readme/tsconfig.json'
}

function check([name, project]) {
  return new Promise((resolve) => {
    const compiler = spawn(process.execPath, [`${root}node_modules/typescript/bin/tsc`, '-p', project, '--pretty', 'false'], { cwd: root })
    let output = ''
    for (const stream of [compiler.stdout, compiler.stderr]) stream.on('data', (text) => (output += text))
    compiler.on('close', (code) => resolve({ name, output, failed: code !== 0 }))
  })
}

const results = await Promise.all(Object.entries(CHECKS).map(check))
for (const { name, output, failed } of results) {
  const errors = output.match(/error TS/g)?.length ?? 0
  console.log(failed ? `types: ${name}: ${errors} errors\n${output}` : `types: ${name}: ok`)
}
process.exitCode = results.some(({ failed }) => failed) ? 1 : 0
