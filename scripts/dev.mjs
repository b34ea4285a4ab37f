// npm run dev: the window on a development server; the page follows every change at once,
// the core starts again when its own files change.
import { spawn } from 'node:child_process'
import path from 'node:path'
import { installBrowser, installPackages, root } from './prepare.mjs'

installPackages()
installBrowser()
const { createServer } = await import('vite')
const server = await createServer({
  root,
  configFile: path.join(root, 'vite.config.ts'),
  server: { host: '127.0.0.1' },
})
await server.listen()
const origin = new URL(server.resolvedUrls.local[0]).origin
const tsx = path.join(root, 'node_modules', 'tsx', 'dist', 'cli.mjs')
const core = spawn(process.execPath, [tsx, 'watch', '--clear-screen=false', 'src/main/main.ts'], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, VELMO_DEV_SERVER: origin },
})
core.on('exit', async code => {
  await server.close()
  process.exit(code ?? 0)
})
