// What the build is made of.
import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { desktopBundles } from './desktop-bundles.mjs'

export const root = fileURLToPath(new URL('../..', import.meta.url))
const packageJson = JSON.parse(readFileSync(`${root}package.json`, 'utf8'))

/** Bundled CommonJS packages call `require`, which an ES module does not have. */
const requireBanner = {
  js: "import { createRequire as __createRequire } from 'node:module'; const require = __createRequire(import.meta.url);",
}

/** What one build fixes for good, whatever environment the app later runs in. `src/main/build` says what each is. */
const buildSettings = {
  SERVER_URL: '',
  SITE_URL: '',
  UPDATE_URL: '',
  CRASH_REPORTS_URL: '',
  /** "1" for a release. */
  RELEASE: '',
  // The practice server's own; a release names others, or none.
  ...JSON.parse(readFileSync(`${root}dev/practice-build.json`, 'utf8')),
}

export const node = {
  absWorkingDir: root,
  bundle: true,
  platform: 'node',
  target: 'node20',
  format: 'esm',
  sourcemap: 'linked',
  logLevel: 'warning',
  banner: requireBanner,
  define: Object.fromEntries(
    Object.entries(buildSettings).map(([name, practice]) => {
      const variable = `TOVRANE_BUILD_${name}`
      return [`process.env.${variable}`, JSON.stringify(process.env[variable] ?? practice)]
    }),
  ),
  // What the installed app finds in its own node_modules, native modules above all; everything else is bundled.
  external: ['electron', ...Object.keys(packageJson.dependencies)],
}

export const commonJs = { ...node, format: 'cjs', banner: {}, outExtension: { '.js': '.cjs' } }

/**
 * The crash client comes before all else at each start, and would read its 800 files one by one. As one file beside the
 * core it takes a twentieth of the time, and stays a module that the practice desktop can answer for.
 */
const CRASH_CLIENT = '@sentry/electron/main'
const crashClientBeside = {
  name: 'crash-client-beside',
  setup: (build) => build.onResolve({ filter: /^@sentry\/electron\/main$/ }, () => ({ path: './crash-client.js', external: true })),
}

/** What esbuild makes: everything that runs in Node, and the page bridge. */
export const bundles = (out) => [
  { ...node, entryPoints: ['src/main/index.ts'], outdir: `${out}/main`, plugins: [crashClientBeside] },
  { ...node, entryPoints: { 'crash-client': CRASH_CLIENT }, outdir: `${out}/main` },
  { ...commonJs, entryPoints: ['src/main/input/hook-process.ts', 'src/main/capture/lister-process.ts'], outbase: `${root}src/main`, entryNames: '[name]', outdir: `${out}/main` },
  { ...commonJs, entryPoints: ['src/main/net/roots-process.ts'], outdir: `${out}/main` },
  // A sandboxed page's bridge can only be CommonJS.
  { ...commonJs, entryPoints: { index: 'src/bridge/index.ts' }, outdir: `${out}/bridge` },
  { ...node, entryPoints: { index: 'dev/server/main.ts' }, outdir: `${out}/server` },
  ...desktopBundles(node, `${out}/desktop`),
]

export const renderer = `${root}src/renderer`
/** The developer's page has no place in a release. */
const isBuilt = (page) => page !== 'dev' || process.env.TOVRANE_BUILD_RELEASE !== '1'
const pages = readdirSync(renderer, { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && isBuilt(entry.name) && readdirSync(`${renderer}/${entry.name}`).includes('index.html'))
  .map((entry) => `${renderer}/${entry.name}/index.html`)

/** How vite makes the pages. */
export const pageBuild = (out) => ({
  root: renderer,
  base: './',
  logLevel: 'warn',
  build: {
    outDir: `${out}/renderer`,
    emptyOutDir: true,
    target: 'chrome140',
    modulePreload: false,
    sourcemap: true,
    // Inline data would be refused by the pages' own policy for fonts.
    assetsInlineLimit: 0,
    rollupOptions: { input: pages },
  },
})
