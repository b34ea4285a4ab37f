// npm run dev: the window on a development server; the page follows every change at once,
// the core starts again when its own files or the pages that it serves to devices change. Closing the window ends it.
import { spawn } from 'node:child_process'
import path from 'node:path'
import { writeCatalogs } from './catalogs.mjs'
import { buildDevicePages, installBrowser, installPackages, passOn, programNode, root, say } from './prepare.mjs'

installPackages()
installBrowser()
writeCatalogs()
const { createServer } = await import('vite')
const server = await createServer({
  root: path.join(root, 'src', 'renderer'),
  configFile: path.join(root, 'vite.config.ts'),
  server: { host: '127.0.0.1' },
})
await server.listen()

const coreFolders = ['main', 'desktop', 'shared', 'devices'].map(name => path.join(root, 'src', name))
let hasChanged = false
let core = startCore()
server.watcher.add(coreFolders)
server.watcher.on('all', (_event, file) => {
  if (!coreFolders.some(folder => file.startsWith(folder + path.sep)) || /\.test\.tsx?$/.test(file)) return
  hasChanged = true
  if (core) core.kill()
  else core = startCore()
})
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, () => (core && passOn(signal, core)) || process.exit())
}

function startCore() {
  hasChanged = false
  buildDevicePages()
  const env = { ...process.env, VELMO_DEV_SERVER: new URL(server.resolvedUrls.local[0]).origin }
  const child = spawn(programNode(), ['--import', 'tsx', 'src/main/main.ts'], { cwd: root, stdio: 'inherit', env })
  child.on('exit', async code => {
    if (hasChanged) core = startCore()
    else if (code) {
      core = null
      say('The program ended with an error. It starts again with the next change.')
    } else {
      await server.close()
      process.exit()
    }
  })
  return child
}
