// npm start: opens the program's window.
import { spawn } from 'node:child_process'
import path from 'node:path'
import { buildWhatIsStale, installBrowser, installPackages, passOn, programNode, root, say } from './prepare.mjs'

installPackages()
installBrowser()
buildWhatIsStale()
if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
  say('There is no display here: the program runs without a visible window. Ctrl+C ends it.')
}
const core = spawn(programNode(), [path.join(root, 'dist', 'main', 'main.js')], { stdio: 'inherit' })
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => passOn(signal, core))
core.on('exit', code => process.exit(code ?? 1))
