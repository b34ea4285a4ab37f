import { type Browser, type BrowserContextOptions, chromium, type Locator, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished } from 'vitest'
import { installedBrowsers } from '../../desktop/browser/find'
import { ROLES, type RoleName } from '../../shared/api/lan/protocol'

/** Under a name, since a browser trusts 127.0.0.1 with functions that a real device doesn't get over plain HTTP. */
const HOST = 'till.test'

/** Opens the pages, as they were built last, in a real browser. A script error or a policy violation fails the test. */
export function useDeviceBrowser(): (port: number, role: RoleName, device?: BrowserContextOptions) => Promise<Page> {
  let browser: Browser

  beforeAll(async () => {
    const args = [`--host-resolver-rules=MAP ${HOST} 127.0.0.1, MAP * ~NOTFOUND`]
    browser = await chromium.launch({ executablePath: installedBrowsers()[0], args })
  })
  afterAll(() => browser?.close())

  return async (port, role, device = { viewport: { width: 1024, height: 700 } }) => {
    const page = await browser.newPage(device)
    const faults: string[] = []
    page.on('pageerror', error => faults.push(error.message))
    page.on('console', line => line.text().includes('Content Security Policy') && faults.push(line.text()))
    onTestFinished(async () => {
      await page.close()
      expect(faults).toEqual([])
    })
    // It runs as usual, and lets a test jump ahead with `page.clock.fastForward`.
    await page.clock.install()
    await page.goto(`http://${HOST}:${port}${ROLES[role].page}`)
    return page
  }
}

export async function enterPin(page: Page, pin: string): Promise<void> {
  await page.getByLabel('PIN').fill(pin)
  await page.keyboard.press('Enter')
}

/** A tap that follows at once on a change was meant for what the page showed before. */
export function look(page: Page): Promise<void> {
  return page.clock.fastForward(400)
}

export async function lookAndTap(button: Locator): Promise<void> {
  await button.waitFor()
  await look(button.page())
  await button.click()
}

/** The second tap comes when the first one has had its `outcome`. A phone doesn't count them. */
export async function doubleTap(button: Locator, outcome: () => Promise<unknown>): Promise<void> {
  const page = button.page()
  const { x, y } = (await button.boundingBox())!
  const tap = () => page.mouse.click(x + 60, y + 40)
  await page.clock.pauseAt(await page.evaluate<number>('Date.now() + 1000'))
  await tap()
  await outcome()
  await tap()
  await page.clock.resume()
  await look(page)
}

/** Answers a function that tells the pitch of every tone that the page has started since. */
export async function listenForTones(page: Page): Promise<() => Promise<number[]>> {
  await page.evaluate(`{
    const { start } = OscillatorNode.prototype
    window.tones = []
    OscillatorNode.prototype.start = function (time) { tones.push(this.frequency.value); start.call(this, time) }
  }`)
  return () => page.evaluate('tones')
}
