/*
 * Measures the till first, then the rush hour, then a waiter's send, alone and during long work at
 * the desk. The till has to come first because it creates the product whose barcode the rush hour
 * scans. The three displays are opened before the rush hour and go on listening through it, and
 * afterwards they tell when a sent order has arrived.
 */
import { chromium } from 'playwright-core'
import { installedBrowsers } from '../../../../src/desktop/browser/find'
import { stockOnHand } from '../../../../src/main/services/stok/ledger'
import { deviceAt, PINS } from '../../../../src/main/testing/lanDevice'
import type { Stopwatch } from '../../stopwatch'
import { LONG_DESK_WORK, slowestDuring } from './deskWork'
import { openDisplays } from './displays'
import { measureRushHour } from './rushHour'

const BARCODE = '8690000000001'
const NEWEST_PRODUCTS = `
  SELECT id, name, barcode, sale_price_kurus, vat_rate, ${stockOnHand('products.id')} FROM products
  WHERE is_deleted = 0 AND is_service = 0 AND is_active = 1 AND unit = 'adet' ORDER BY id DESC LIMIT 500`

/** The waiters' phones and the deli's till, with three displays listening. */
export async function measureService(bench: Stopwatch, port: number): Promise<void> {
  // Both roles need their PIN set and their access enabled before a device signs in.
  await bench.send(['lan.waiter.setSettings', { enabled: true, pin: PINS.waiter }])
  await bench.send(['lan.shop.setSettings', { enabled: true, pin: PINS.shop }])
  await measureTill(bench, port)
  const displays = await openDisplays(port, 3)
  await measureRushHour(bench, port, BARCODE)

  const phone = deviceAt(port)
  await phone.signIn('waiter')
  const menu_item_id = bench.sql.prepare('SELECT MIN(id) FROM menu_items').pluck().get()
  const tabId = bench.sql
    .prepare("SELECT MIN(id) FROM open_tabs WHERE status = 'open' AND is_deleted = 0")
    .pluck()
    .get()
  // Counts on through all the measurements below, so no note comes twice.
  let orders = 0
  const order = async () => {
    // The full stop ends the number: without it, a search for "Order 1" would also find "Order
    // 12".
    const item_note = `Order ${++orders}.`
    // Adding the line is not part of the time. The clock starts in `timeUntilAllShow`, just before
    // the send.
    await phone.post(`/api/waiter/tabs/${tabId}/items`, { menu_item_id, quantity_milliunit: 1000, item_note })
    return displays.timeUntilAllShow(item_note, () => phone.post(`/api/waiter/tabs/${tabId}/send`))
  }
  await bench.measure("a waiter's send, on 3 displays", order)
  for (const [what, call] of LONG_DESK_WORK) {
    await bench.measure(`a send during ${what}`, () => slowestDuring(bench, call, order), undefined, 1)
  }
  displays.close()
}

async function measureTill(bench: Stopwatch, port: number): Promise<void> {
  const till = deviceAt(port)
  await till.signIn('shop')
  await till.post('/api/shop/products', { name: 'Olives', barcode: BARCODE, price_kurus: 45_50 })
  // Returns a function for `measure` to call. `encodeURI` is needed for letters such as the "ı" in
  // "gıda", which may not stand in a request path as they are.
  const ask = (path: string) => async () => {
    const start = performance.now()
    await till.get(encodeURI(`/api/shop/${path}`))
    return performance.now() - start
  }
  const products = bench.sql.prepare(NEWEST_PRODUCTS)
  await bench.measure('the till asks for its 500 products', ask('products'), () => products.all(), 15)
  for (const path of ['info', 'products?search=zeytin', 'cari?search=gıda']) {
    await bench.measure(`the till asks for ${path}`, ask(path))
  }

  const browser = await chromium.launch({ executablePath: installedBrowsers()[0] })
  // The browser is closed even when a step fails, so that no process is left behind.
  try {
    const page = await browser.newPage()
    await page.goto(`http://127.0.0.1:${port}/kasa`)
    await page.getByLabel('PIN').fill(PINS.shop)
    await page.keyboard.press('Enter')
    // The product buttons show that the sign-in is through and the till is ready to scan.
    await page.locator('.results button').first().waitFor()
    await bench.measure('a scan, in the cart', () => page.evaluate(scan, BARCODE))
  } finally {
    await browser.close()
  }
}

/**
 * Runs inside the page. It fills the field, presses Enter as a scanner does, and looks at the cart
 * once a frame until its text changes. It has no time limit, so the barcode must belong to a
 * product that the till can sell.
 */
async function scan(barcode: string): Promise<number> {
  const cart = document.querySelector('.list')!
  const before = cart.textContent
  const field = document.querySelector<HTMLInputElement>('#scan')!
  const start = performance.now()
  field.value = barcode
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  while (cart.textContent === before) await new Promise(requestAnimationFrame)
  return performance.now() - start
}
