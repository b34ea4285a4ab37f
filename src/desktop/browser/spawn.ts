import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { quietFlags } from './flags'

interface SpawnOptions {
  profileFolder: string
  /** The one address that the browser may reach over the network. */
  developmentOrigin?: string | null
  flags: string[]
}

/** Starts a browser that does nothing by itself and is driven through two extra pipes: see `Connection`. */
export function spawnBrowser(program: string, options: SpawnOptions): ChildProcess {
  const flags = [
    `--user-data-dir=${options.profileFolder}`,
    '--remote-debugging-pipe',
    ...quietFlags(options.developmentOrigin),
    // The browser's own sandbox refuses to run for root.
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ...options.flags,
  ]
  return spawn(program, flags, {
    env: browserEnvironment(),
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    // Ctrl+C in the terminal would else end the browser as well, before the program can say that it still has to wait.
    detached: process.platform !== 'win32',
  })
}

/**
 * The data folder's name has letters beyond ASCII. On a Linux system without a UTF-8 locale, a browser whose profile
 * lies there stands still for seconds at a time, so it gets one. Its language stays the user's.
 */
function browserEnvironment(): NodeJS.ProcessEnv {
  const { env, platform } = process
  if (platform !== 'linux' || isUtf8Locale()) return env
  return { ...env, LC_ALL: 'C.UTF-8', LANGUAGE: env.LANGUAGE || env.LC_ALL || env.LC_MESSAGES || env.LANG || '' }
}

/** The variables may name a locale that is not installed, so the system is asked. */
function isUtf8Locale(): boolean {
  return spawnSync('locale', ['charmap'], { encoding: 'utf8' }).stdout?.trim() === 'UTF-8'
}
