import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { desktop } from '../desktop'
import { NoUsableBrowser } from '../desktop/browser/find'
import { appDataFolder, dataFolder, PROGRAM_VERSION, setDataFolder, setLogFolder } from '../desktop/paths'
import type { AppWindow } from '../desktop/types'
import { catalogs } from '../renderer/locales/catalogs'
import { buildMenuTemplate } from './appMenu'
import { getLanguage, onLanguageChange, setLanguage, t } from './i18n'
import { bridge } from './ipc/bridge'
import { attachCloseGuard } from './security/closeGuard'
import { configureNavigationPolicy, isAppUrl } from './security/navigationPolicy'
import { isPermissionAllowed } from './security/permissionPolicy'
import { log, logToConsole } from './utils/logService'

const WINDOW_SIZE = { width: 1200, height: 800 }
const APP_INDEX_PATH = fileURLToPath(new URL('../renderer/index.html', import.meta.url))
/** Set by `npm run dev`: the address of the development server that serves the page. */
const DEV_SERVER_ORIGIN = process.env.VELMO_DEV_SERVER ?? ''
const isDev = DEV_SERVER_ORIGIN !== ''
/** Automated runs keep their data, and so their lock, in a folder of their own. */
const automationFolder = process.env.VELMO_E2E_USER_DATA

let mainWindow: AppWindow | null = null
let fatalErrorShown = false

configure()
run().catch(giveUp)

function configure(): void {
  setDataFolder(automationFolder || path.join(appDataFolder(), 'Velmo Ön Rudoreze'))
  if (automationFolder) setLogFolder(path.join(automationFolder, 'logs'))
  if (isDev) logToConsole()
  setLanguage('en')
  configureNavigationPolicy({ isDev, devOrigin: DEV_SERVER_ORIGIN, indexPath: APP_INDEX_PATH })
  logFailures()
}

async function run(): Promise<void> {
  if (!(await desktop.requestSingleInstanceLock())) {
    desktop.quit()
    return
  }
  desktop.on('secondInstance', bringToFront)
  desktop.on('allWindowsClosed', () => {
    if (process.platform !== 'darwin') desktop.quit()
  })

  await desktop.whenReady()
  if (!isDev) desktop.prepareWindow(WINDOW_SIZE)
  log.info(`[App] Uygulama başlatıldı — sürüm: ${PROGRAM_VERSION}, ortam: ${isDev ? 'dev' : 'production'}`)
  speakLanguage()
  onLanguageChange(speakLanguage)

  // Nothing takes as long to start as the browser, so the bulk of the program is loaded only once that is under way.
  const { openBooks, closeBooks, scheduleAutoBackups } = await import('./books')
  desktop.on('willQuit', closeBooks)
  if (!(await openBooks())) return desktop.quit()
  desktop.on('activate', () => {
    if (!mainWindow) createMainWindow().catch(giveUp)
  })
  await createMainWindow()
  scheduleAutoBackups()
}

/** Without a window nobody could end this process, and it would keep the lock for ever. */
async function giveUp(error: Error): Promise<void> {
  log.error('[main]', error)
  await desktop.dialogs.showErrorBox(t('errSystem.start_failed_title'), explainFailedStart(error))
  process.exitCode = 1
  desktop.quit()
}

function explainFailedStart(error: NodeJS.ErrnoException): string {
  if (error instanceof NoUsableBrowser) return error.message
  // What the system refuses before the window is there is always something in the data folder. ERR_ codes are Node's own.
  const isSystemRefusal = error.code && !error.code.startsWith('ERR_')
  return isSystemRefusal
    ? t('errSystem.start_failed_data_folder', { path: dataFolder() })
    : t('errSystem.fatal_error_msg')
}

/** The window's menu and the boxes of the desktop layer follow the core's language. */
function speakLanguage(): void {
  const language = getLanguage()
  desktop.setTexts({ language, ...catalogs[language].desktop })
  desktop.setMenu(buildMenuTemplate({ isDev }))
}

/** Done once the page is there. */
async function createMainWindow(): Promise<void> {
  const window = desktop.createWindow({
    ...WINDOW_SIZE,
    minWidth: 960,
    minHeight: 600,
    bridge,
    devTools: isDev,
  })
  mainWindow = window
  window.setPermissionPolicy(isPermissionAllowed)
  attachCloseGuard({ window, dialog: desktop.dialogs, t, isAutomation: Boolean(automationFolder) })
  window.on('closed', () => {
    mainWindow = null
  })
  window.on('readyToShow', () => {
    window.show()
    window.focus()
  })
  if (!isDev) window.on('devToolsOpened', () => window.closeDevTools())
  window.on('unresponsive', () => log.error('[Renderer]', 'The page stopped responding.'))
  window.on('responsive', () => log.warn('[Renderer]', 'The page responds again.'))
  window.on('navigate', (event, url) => {
    if (isAppUrl(url)) return
    log.warn('[Security] Yabancı navigasyon engellendi:', url)
    event.preventDefault()
  })
  await (isDev ? window.loadUrl(DEV_SERVER_ORIGIN) : window.loadFile(APP_INDEX_PATH))
}

function bringToFront(): void {
  if (mainWindow?.isMinimized()) mainWindow.restore()
  mainWindow?.focus()
}

function logFailures(): void {
  process.on('uncaughtException', error => {
    log.error('[Main]', error)
    if (fatalErrorShown) return
    fatalErrorShown = true
    desktop.dialogs
      .showErrorBox(t('errSystem.fatal_error_title'), t('errSystem.fatal_error_msg'))
      .catch(failure => log.error('[Main]', failure))
  })
  // A terminal that is gone cannot be told of its own failure; trying would never end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
  process.on('unhandledRejection', reason => log.error('[Main]', reason))
  desktop.on('pageGone', details => log.error('[Renderer]', details))
  desktop.on('childGone', details => log.error('[Main]', details))
}
