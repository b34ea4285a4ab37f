import fs from 'node:fs'
import path from 'node:path'
import { events } from '../events'
import { onceLetGo } from '../heldFile'
import { texts } from '../texts'
import { Connection, type Session } from './connection'
import { giveUpBrowser, installedBrowsers, NoUsableBrowser, preferBrowser } from './find'
import { writePreferences } from './flags'
import { spawnBrowser } from './spawn'

interface LaunchOptions {
  profileFolder: string
  width: number
  height: number
  title: string
  developmentOrigin?: string | null
  /** Gets a process of its own, so that the rest of the window goes on when it is busy. */
  isolatedOrigin?: string
}

interface BrowserExit {
  code: number | null
  signal: NodeJS.Signals | null
}

export interface Browser {
  connection: Connection
  /** The one page of the window. */
  page: Session
  targetId: string
  exited: Promise<BrowserExit>
  /** Closes without asking anybody. */
  close(): Promise<void>
}

/** For each browser: while the system itself is still starting from a slow disk, one needs half a minute. */
const START_PATIENCE_S = 45
const CLOSE_PATIENCE_MS = 3_000

/** True where nobody could see a window. */
export function hasNoDisplay(): boolean {
  return process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY
}

/** Opens one window without tabs and address bar. It is blank until the first page is loaded. */
export async function launchBrowser(options: LaunchOptions): Promise<Browser> {
  const programs = installedBrowsers()
  let failure: NodeJS.ErrnoException | undefined
  // An administrator may have forbidden one browser to be driven by programs, and not the next.
  for (const program of programs) {
    try {
      const browser = await start(program, options)
      if (program !== programs[0]) preferBrowser(program)
      return browser
    } catch (error) {
      failure = error as NodeJS.ErrnoException
      // What the system refuses, a full disk for instance, is no fault of the browser.
      if (failure.code) continue
      giveUpBrowser(program)
      events.emit('childGone', { type: 'browser', reason: `${program}: ${failure.message}`, exitCode: null })
    }
  }
  if (failure?.code) throw failure
  throw new NoUsableBrowser(texts.browserFailed, { cause: failure })
}

async function start(program: string, options: LaunchOptions): Promise<Browser> {
  await onceLetGo(() => tidyProfile(options))
  const child = spawnBrowser(program, { ...options, flags: windowFlags(options) })
  const exited = new Promise<BrowserExit>(resolve => {
    child.on('exit', (code, signal) => resolve({ code, signal }))
    child.on('error', () => resolve({ code: null, signal: null }))
  })
  // One that may not be driven would outlive this process.
  const kill = () => child.kill('SIGKILL')
  process.on('exit', kill)
  const connection = new Connection(child)
  const close = async () => {
    const patience = setTimeout(kill, CLOSE_PATIENCE_MS)
    await connection.browser.send('Browser.close').catch(() => {})
    await exited
    clearTimeout(patience)
  }
  try {
    return { connection, ...(await firstPage(connection)), exited, close }
  } catch (error) {
    kill()
    await exited
    throw error
  } finally {
    process.off('exit', kill)
  }
}

function tidyProfile({ profileFolder: folder, ...size }: LaunchOptions): void {
  writePreferences(folder, size)
  // The first ones are left by a crash: the program's own lock guards the folder, so no browser can be using them.
  // The last one grows at every start.
  for (const name of ['SingletonLock', 'SingletonSocket', 'SingletonCookie', 'DevToolsActivePort', 'BrowserMetrics']) {
    try {
      fs.rmSync(path.join(folder, name), { force: true, recursive: true })
    } catch {
      // On Windows a virus scanner may still hold it. It can stay until the next start.
    }
  }
}

function windowFlags(options: LaunchOptions): string[] {
  // The window shows this, in the system's light or dark, until the frame is there.
  const blankPage = `<title>${options.title}</title><meta name=color-scheme content="light dark">`
  return [
    '--site-per-process',
    ...(options.isolatedOrigin ? [`--isolate-origins=${options.isolatedOrigin}`] : []),
    `--class=${windowClass(options.title)}`,
    ...(hasNoDisplay() ? ['--headless=new', `--window-size=${options.width},${options.height}`] : []),
    // Tests drive the window through this port; it must never be open for a user.
    ...(process.env.VELMO_AUTOMATION === '1' ? ['--remote-debugging-port=0'] : []),
    // Until the page is read, the window is called what stands before the question mark.
    `--app=data:text/html;?;charset=utf-8,${encodeURIComponent(blankPage)}`,
  ]
}

/** Linux groups windows by this name, which must be plain letters. */
function windowClass(title: string): string {
  return title.normalize('NFD').replace(/[^A-Za-z]/g, '')
}

async function firstPage(connection: Connection): Promise<{ page: Session; targetId: string }> {
  let patience: NodeJS.Timeout | undefined
  try {
    return await new Promise((resolve, reject) => {
      connection.once('closed', () => reject(new Error('The browser did not start')))
      connection.browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
        if (targetInfo.type === 'page') resolve({ page: connection.session(sessionId), targetId: targetInfo.targetId })
      })
      connection.browser
        .send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true })
        .catch(reject)
      // However long this thread is held meanwhile, and can read no answer, it counts as one second.
      let seconds = 0
      patience = setInterval(() => {
        if (++seconds >= START_PATIENCE_S) reject(new Error('The browser does not let its window be used'))
      }, 1_000)
    })
  } finally {
    clearInterval(patience)
  }
}
