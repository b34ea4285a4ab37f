import path from 'node:path'
import { type Browser, launchBrowser } from './browser/launch'
import { UI_ORIGIN, type UiSite } from './page/site'
import { dataFolder, PROGRAM_NAME } from './paths'
import type { WindowSize } from './types'

/** A browser takes longer to start than anything else, so that of the program's window may be started ahead. */
let prepared: Promise<Browser> | null = null

export function prepareBrowser(size: WindowSize): void {
  prepared ??= launch(size, null)
  // Whoever takes it is told of a failure.
  prepared.catch(() => {})
}

/** The browser for the program's window: the prepared one, or a new one. */
export async function takeBrowser(size: WindowSize, site: UiSite): Promise<Browser> {
  // Which address a browser may reach is settled at its start.
  const developmentOrigin = site.folder === null ? new URL(site.url).origin : null
  if (developmentOrigin) await dropPreparedBrowser()
  const browser = prepared ?? launch(size, developmentOrigin)
  prepared = null
  return browser
}

export async function dropPreparedBrowser(): Promise<void> {
  const unused = prepared
  prepared = null
  await unused?.then(browser => browser.close()).catch(() => {})
}

function launch({ width, height }: WindowSize, developmentOrigin: string | null): Promise<Browser> {
  const profileFolder = path.join(dataFolder(), 'browser')
  return launchBrowser({
    profileFolder,
    title: PROGRAM_NAME,
    width,
    height,
    developmentOrigin,
    isolatedOrigin: UI_ORIGIN,
  })
}
