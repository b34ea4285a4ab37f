// npm test: runs every test, the real window included, and ends with one line that counts them.
// Arguments go to vitest, for example: npm test -- src/main/services
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { buildWhatIsStale, installBrowser, installPackages, programNode, root } from './prepare.mjs'

installPackages()
installBrowser()
buildWhatIsStale()
const folder = mkdtempSync(path.join(os.tmpdir(), 'velmo-test-'))
const report = path.join(folder, 'report.json')
const vitest = path.join(root, 'node_modules', 'vitest', 'vitest.mjs')
const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`]
const { status } = spawnSync(programNode(), [vitest, 'run', ...reporters, ...process.argv.slice(2)], {
  cwd: root,
  stdio: 'inherit',
})
const { numPassedTests, numFailedTests, numFailedTestSuites } = JSON.parse(readFileSync(report, 'utf8'))
rmSync(folder, { recursive: true, force: true })
// A file that fails to load has no failed test of its own, yet it is a failure.
const failed = numFailedTests || (status === 0 ? 0 : numFailedTestSuites || 1)
console.log(`${numPassedTests} passed, ${failed} failed`)
process.exit(status ?? 1)
