// Builds the app into out/: the core, the page bridge and the pages; and for machines without Electron the practice
// desktop and the practice server. `--out FOLDER` builds elsewhere.
import { rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { build as esbuild } from 'esbuild'
import { build as vite } from 'vite'
import { bundles, pageBuild, root } from './bundles.mjs'

const outAt = process.argv.indexOf('--out')
const out = outAt < 0 ? `${root}out` : resolve(process.argv[outAt + 1])
// `npm start` puts it back after a build of its own.
rmSync(`${out}/.built`, { force: true })

const started = performance.now()
const made = await Promise.allSettled([...bundles(out).map((bundle) => esbuild(bundle)), vite(pageBuild(out))])
const faults = made.filter(({ status }) => status === 'rejected')
// esbuild has already said where.
for (const { reason } of faults) if (!('warnings' in reason)) console.error(reason.message)
if (faults.length > 0) process.exit(1)
console.log(`built in ${((performance.now() - started) / 1000).toFixed(1)} s`)
