// `npm test`: everything that can be checked on this machine, and one summary. The last line is "N passed, N failed",
// with ", N skipped" when some were; a check without tests of its own, such as the linter, counts as one.
import { readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { endAll, runNode } from './children.mjs'
import { coresGiven } from './cores-given.mjs'
import { installPackages, prepareBrowser, prepareProxies } from './prepare.mjs'
import { command, during, Plain, seconds } from './progress.mjs'
import { removeTemporaryFolders, temporaryFolder } from './temporary.mjs'

/** Each end-to-end test is the app, its server and a browser that draws without a graphics card. */
const CORES_PER_TEST = 1.6

const FAILED = { passed: 0, failed: 1, skipped: 0 }

await command(async () => {
  const missing = await missingFor(installPackages)
  if (missing) return summary([report('packages', FAILED, missing)])

  await prepareProxies()
  // For the reports, and for whatever else the tools put aside.
  const reports = (process.env.TMPDIR = temporaryFolder(join(tmpdir(), 'tovrane-test-')))
  // A build of this run alone: what is tested is what stands here now, also while something else builds.
  const out = temporaryFolder('out-')

  const build = check('build', ['dev/tools/build.mjs', '--out', out])
  const noBrowser = build.then(({ failed }) => (failed ? 'There is no build to test.' : missingFor(prepareBrowser)))
  const results = await during('Checking', () =>
    Promise.all([
      build,
      check('types', ['dev/tools/types.mjs']),
      check('lint', ['node_modules/oxlint/bin/oxlint']),
      check('import arrows', ['dev/tools/arrows.mjs']),
      check('unused packages', ['node_modules/knip/bin/knip.js', '--dependencies']),
      noBrowser.then(() => vitest('unit', 'unit tests', reports)),
    ]),
  )
  // Alone on the machine: these tests use the app at a person's pace.
  results.push(await endToEnd(await noBrowser, out, reports))
  await endAll()
  await removeTemporaryFolders()
  return summary(results)
})

/** What a preparation lacks, in plain words, or null when it is through. */
async function missingFor(prepare) {
  try {
    await prepare()
    return null
  } catch (error) {
    if (error instanceof Plain) return error.message
    throw error
  }
}

function summary(results) {
  const [passed, failed, skipped] = ['passed', 'failed', 'skipped'].map((what) => results.reduce((sum, result) => sum + result[what], 0))
  console.log(`\nin ${seconds(0)}\n${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
  return failed > 0 ? 1 : 0
}

async function endToEnd(missing, out, reports) {
  if (missing) return report('end-to-end tests', FAILED, missing)
  const workers = Math.max(1, Math.round((await coresGiven()) / CORES_PER_TEST))
  return during('End-to-end tests', () => vitest('e2e', 'end-to-end tests', reports, { TOVRANE_OUT: out }, [`--maxWorkers=${workers}`]))
}

async function check(title, args) {
  const started = performance.now()
  const { code, output } = await runNode(args)
  return report(title, code === 0 ? { ...FAILED, passed: 1, failed: 0 } : FAILED, output, started)
}

async function vitest(project, title, reports, env, options = []) {
  const started = performance.now()
  const file = join(reports, `${project}.json`)
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`]
  const { code, output } = await runNode(['node_modules/vitest/vitest.mjs', 'run', '--project', project, ...options, ...reporters], env)
  return report(title, countsOf(file, code), output, started)
}

function countsOf(file, code) {
  let counts = { passed: 0, failed: 0, skipped: 0 }
  try {
    const { numPassedTests, numFailedTests, numPendingTests, numTodoTests } = JSON.parse(readFileSync(file, 'utf8'))
    counts = { passed: numPassedTests, failed: numFailedTests, skipped: numPendingTests + numTodoTests }
  } catch {
    // The run broke before it could report; its exit code says so below.
  }
  // A test file that does not load, or an error outside any test, is in no count of tests.
  return code !== 0 && counts.failed === 0 ? { ...counts, failed: 1 } : counts
}

function report(title, counts, output, started = performance.now()) {
  if (counts.failed) console.log(`\n${output.trim()}\n`)
  const words = [`${counts.passed} passed`, counts.failed && `${counts.failed} failed`, counts.skipped && `${counts.skipped} skipped`]
  console.log(`${counts.failed ? '✗' : '✓'} ${title}: ${words.filter(Boolean).join(', ')} in ${seconds(started)}`)
  return counts
}
