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
// A network drive that is away holds whoever asks for it for many seconds. With Node's own four threads, a few of them
// would keep the program from every file.
const env = { UV_THREADPOOL_SIZE: '32', ...process.env }
const core = spawn(programNode(), [path.join(root, 'dist', 'main', 'main.js')], { stdio: 'inherit', env })
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => passOn(signal, core))
core.on('exit', code => process.exit(code ?? 1))
