// npm run bench: what a user waits for in a company with ten years of data, beside the plain reading of the same rows.
// npm run bench -- kasa rapor: only these areas.
import { spawnSync } from 'node:child_process'
import { buildWhatIsStale, installBrowser, installPackages, programNode, root } from './prepare.mjs'

installPackages()
installBrowser()
buildWhatIsStale()
const { status } = spawnSync(programNode(), ['--import', 'tsx', 'scripts/bench/bench.ts', ...process.argv.slice(2)], {
  cwd: root,
  stdio: 'inherit',
})
process.exit(status ?? 1)
