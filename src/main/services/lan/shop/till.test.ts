import type { Page } from 'playwright-core'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { rows } from '../../../testing/checks'
import { doubleTap, enterPin, look, useDeviceBrowser } from '../../../testing/deviceBrowser'
import {
  arrivesFirst,
  type FlakyWifi,
  letAMinutePass,
  mishaps,
  press,
  shown,
  startBehindFlakyWifi,
} from '../../../testing/flakyWifi'
import { PINS } from '../../../testing/lanServer'
import { page as desk, useRestaurant } from '../../../testing/restaurant'
import { createSale } from './shopService'

/** The built till in a real browser. `npm test` builds it before. */

useRestaurant()
const openPage = useDeviceBrowser()

const [OLIVES, CHEESE, UNKNOWN] = ['8690000000001', '8690000000002', '8690000000009']
const MAY_HAVE_GONE_THROUGH = 'The previous attempt may have gone through. Check recent sales.'

let wifi: FlakyWifi
let page: Page

const count = (from: string) => rows(`SELECT COUNT(*) FROM ${from}`)[0]![0]
const scan = (...codes: string[]) => page.keyboard.type(codes.map(code => `${code}\n`).join(''))
const cart = () => shown(page, '.order small, .order .quantity')
const quantities = () => shown(page, 'b.quantity')
const said = () => shown(page, '.msg:visible')

beforeEach(async () => {
  for (const [name, barcode] of [
    ['Olives', OLIVES],
    ['<b>Cheese', CHEESE],
  ] as const) {
    await desk.stok.products.create({
      name,
      barcode,
      unit: 'adet',
      sale_price_kurus: 10_00,
      opening_stock_milliunit: 50_000,
    })
  }
  await desk.cari.create({ name: 'Ayşe', account_type: 'customer' })
  wifi = await startBehindFlakyWifi()
  page = await openPage(wifi.port, 'shop')
  // The till knows only today, so midnight must not fall into a test. Set any sooner, this would stop the page's timers.
  vi.setSystemTime(new Date(2026, 2, 6, 12))
  onTestFinished(() => void vi.useRealTimers())
  page.on('dialog', dialog => dialog.accept())
  await enterPin(page, PINS.shop)
  await shown(page, '.results b').toEqual(['<b>Cheese', 'Olives'])
})

interface Write {
  view: string
  prepare(): Promise<unknown>
  tap(): Promise<void>
  /** The rows that it makes; there is one when it is done. */
  made: string
  /** Done twice, it would book twice. */
  adds?: true
}

const WRITES = {
  sale: { view: 'Sale', prepare: () => scan(OLIVES), tap: () => press(page, 'Cash'), made: 'sales', adds: true },
  'goods in': {
    view: 'Goods In',
    prepare: () => scan(OLIVES),
    tap: () => press(page, 'Add to stock'),
    made: "stock_movements WHERE movement_type = 'in'",
    adds: true,
  },
  cancel: {
    view: 'Recent Sales',
    async prepare() {
      createSale({ items: [{ product_id: 1, quantity: 1 }], payment_type: 'cash' })
      await press(page, 'Recent Sales')
    },
    tap: () => press(page, 'Cancel'),
    made: 'cash_transactions WHERE is_cancelled',
  },
  'new product': {
    view: 'Sale',
    async prepare() {
      await scan(UNKNOWN)
      await page.getByLabel('Product name', { exact: true }).fill('Tahini')
      await page.getByLabel('Sale price').fill('45,50')
    },
    tap: () => press(page, 'Save'),
    made: 'products WHERE sale_price_kurus = 4550',
  },
} satisfies Record<string, Write>

it.each(mishaps(WRITES))('%s: the Wi-Fi %s, and it is repeated %s', async (name, fault, repeat) => {
  const { view, prepare, tap, made, adds }: Write = WRITES[name]
  const tapAndWait = () => Promise.all([page.waitForResponse(answer => answer.request().method() === 'POST'), tap()])
  await press(page, view)
  await prepare()
  const deliverHeld = await wifi.lose(page, fault, tap)
  const hasArrived = arrivesFirst(fault, repeat)
  if (hasArrived) await deliverHeld()
  expect(count(made)).toBe(Number(hasArrived))

  if (name === 'cancel' && hasArrived) {
    // The list that was reloaded after the failure is older than a cancel that was held.
    if (fault === 'holds the request') await press(page, view)
    return shown(page, '.sale .badge').toEqual(['Cancelled'])
  }
  if (repeat === 'after a new sign-in') {
    await wifi.signInAgainAfter(page, 'shop', tap)
    await press(page, view)
    if (name === 'new product') {
      if (hasArrived) return scan(UNKNOWN).then(() => quantities().toEqual(['1']))
      await prepare()
    }
  }
  if (repeat === 'after a minute') await letAMinutePass(page)
  if (repeat === 'after a minute' && adds) {
    await tap()
    await said().toEqual([MAY_HAVE_GONE_THROUGH])
    await look(page)
    expect(count(made)).toBe(Number(hasArrived))
    if (hasArrived) return
  }
  await tapAndWait()
  if (!hasArrived) await deliverHeld()
  expect(count(made)).toBe(1)
  if (adds) await cart().toEqual([])
})

it('stops once when the cart has changed since a payment without answer, unless it was emptied', async () => {
  await scan(OLIVES)
  await wifi.lose(page, 'drops the answer', () => press(page, 'Cash'))
  await press(page, '+')
  await press(page, '-')
  await press(page, 'Account (credit)')
  await doubleTap(page.getByText('Ayşe'), () => shown(page, '.sheet .msg').toEqual([MAY_HAVE_GONE_THROUGH]))
  expect(count('sales')).toBe(1)
  await wifi.lose(page, 'drops the answer', () => press(page, 'Ayşe'))
  await shown(page, '.sheet .msg').toEqual(['Offline'])
  expect(count('sales')).toBe(2)

  await press(page, 'Cancel')
  await press(page, 'Clear basket')
  await scan(CHEESE)
  await press(page, 'Card')
  await said().toEqual([expect.stringContaining('SAT-000003')])
})

it('takes no payment for a repetition once the cashier has looked at the recent sales', async () => {
  await scan(OLIVES)
  await wifi.lose(page, 'drops the answer', () => press(page, 'Cash'))
  await press(page, 'Recent Sales')
  await press(page, 'Sale')
  await doubleTap(page.getByText('Cash'), () => said().toEqual([MAY_HAVE_GONE_THROUGH]))
  await press(page, 'Cash')
  await said().toEqual([expect.stringContaining('SAT-000002')])
})

it.each([
  ['Sale', 'Cash', 'out'],
  ['Goods In', 'Add to stock', 'in'],
])('%s: keeps what is scanned during the booking, also half a code', async (view, button, type) => {
  await press(page, view)
  await scan(OLIVES, OLIVES)
  const quantity = page.locator('.quantity')
  const pieces = () => expect.poll(() => (type === 'in' ? quantity.inputValue() : quantity.textContent()))
  await pieces().toBe('2')
  const [deliver] = await Promise.all([wifi.plan('holds the answer', /^POST/), press(page, button)])
  await scan(OLIVES)
  await pieces().toBe('3')
  await page.keyboard.type(CHEESE.slice(0, 9))
  deliver()
  await page.locator('.msg.success').waitFor()
  await look(page)
  await scan(CHEESE.slice(9))
  await shown(page, '.order').toHaveLength(2)
  await press(page, button)
  await expect
    .poll(() => rows(`SELECT product_id, quantity_milliunit FROM stock_movements WHERE movement_type = '${type}'`))
    .toEqual([
      [1, 2000],
      [1, 1000],
      [2, 1000],
    ])
})

it('clears a searched name after a sale, but not a code that was begun before the tap', async () => {
  const sellAfterTyping = async (text: string, saleNo: string) => {
    await scan(OLIVES)
    await quantities().toEqual(['1'])
    await page.keyboard.type(text)
    await press(page, 'Cash')
    await said().toEqual([expect.stringContaining(saleNo)])
    await look(page)
    return page.locator('#scan').inputValue()
  }
  expect(await sellAfterTyping('chee', 'SAT-000001')).toBe('')
  expect(await sellAfterTyping('869000', 'SAT-000002')).toBe('869000')
})

it('finds and shows a barcode with markup as text', async () => {
  const barcode = '<img src=x></b>&amp;?#%'
  await desk.stok.products.update(1, { barcode })
  await press(page, 'Sale')
  await shown(page, '.results small').toContain(`Stock: 50  ${barcode}`)
  await scan(barcode)
  await shown(page, '.order .entry span b').toEqual(['Olives'])
})

it('takes a late barcode into the cart, but no late search into the list', async () => {
  const [lateCode] = await Promise.all([wifi.plan('holds the answer', /barcode/), scan(OLIVES)])
  const [lateSearch] = await Promise.all([wifi.plan('holds the answer', /search=ol/), page.keyboard.type('ol')])
  await page.locator('#scan').fill('chee')
  await shown(page, '.results b').toEqual(['<b>Cheese'])
  await Promise.all([page.waitForEvent('requestfinished'), lateSearch()])
  lateCode()
  await quantities().toEqual(['1'])
  await shown(page, '.results b').toEqual(['<b>Cheese'])
})

it('takes no money while an article is looked up, and says which one is missing until it is scanned again', async () => {
  const scanWithoutAnswer = (code: string) => Promise.all([wifi.plan('holds the answer', /barcode/), scan(code)])
  await scan(OLIVES)
  await quantities().toEqual(['1'])
  const [deliver] = await scanWithoutAnswer(CHEESE)
  await press(page, 'Cash')
  await said().toEqual(['Loading...'])
  deliver()
  await quantities().toEqual(['1', '1'])
  expect(count('sales')).toBe(0)

  await scanWithoutAnswer(CHEESE)
  await page.clock.fastForward(10_000)
  await said().toEqual(['Offline', 'Offline: <b>Cheese'])
  await scan(OLIVES)
  await quantities().toEqual(['2', '1'])
  await said().toEqual(['Offline: <b>Cheese'])
  await scan(CHEESE)
  await quantities().toEqual(['2', '2'])
  await said().toEqual([])
})

it('shows a price changed at the desk before it sells at that price', async () => {
  await scan(OLIVES)
  await quantities().toEqual(['1'])
  await desk.stok.products.update(1, { sale_price_kurus: 12_34 })
  await doubleTap(page.getByText('Cash'), () =>
    shown(page, '.closing .sum').toEqual([expect.stringContaining('12.34')]),
  )
  expect(count('sales')).toBe(0)

  await desk.stok.products.update(1, { sale_price_kurus: 56_78 })
  await press(page, 'Account (credit)')
  await press(page, 'Ayşe')
  await shown(page, '.sheet, .closing .sum').toEqual([expect.stringContaining('56.78')])
  await look(page)
  await press(page, 'Cash')
  await expect.poll(() => rows('SELECT total_kurus FROM sales')).toEqual([[56_78]])
})

it('takes a code that is scanned into a count as an article', async () => {
  await press(page, 'Goods In')
  await scan(OLIVES)
  const field = page.getByRole('spinbutton', { name: 'Olives' })
  await field.fill('24')
  // In one go, as a scanner does however busy this machine is.
  await field.evaluate((field, code) => {
    for (const key of [...code, 'Enter']) field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  }, CHEESE)
  await expect.poll(() => page.getByRole('spinbutton').count()).toBe(2)
  expect(await field.inputValue()).toBe('24')
})

it('takes what is typed into a count in its place, also after a button was pressed in between', async () => {
  await press(page, 'Goods In')
  await scan(OLIVES, CHEESE)
  const field = page.getByRole('spinbutton', { name: 'Olives' })
  await field.click()
  await page.getByRole('button', { name: '+' }).last().click()
  await field.click()
  await page.keyboard.type('24')
  expect(await field.inputValue()).toBe('24')
  await field.click()
  await page.keyboard.type('0')
  expect(await field.inputValue()).toHaveLength(3)
})

it('counts two quick taps on a product twice, also when the first one clears a message above it', async () => {
  await scan(OLIVES)
  await press(page, 'Cash')
  await shown(page, '.results small').toContain(`Stock: 49  ${OLIVES}`)
  await look(page)
  const place = () => page.locator('.results').boundingBox()
  const placeUnderMessage = await place()
  await doubleTap(page.getByRole('button', { name: 'Cheese' }), () => quantities().toEqual(['1']))
  await quantities().toEqual(['2'])
  expect(await place()).toEqual(placeUnderMessage)
})

it('counts two quick taps on "+" twice, and lets two on "Remove" remove one line', async () => {
  await scan(OLIVES, CHEESE)
  await quantities().toEqual(['1', '1'])
  await look(page)
  await page.getByRole('button', { name: '+' }).last().dblclick()
  await quantities().toEqual(['1', '3'])
  await page.clock.pauseAt(await page.evaluate<number>('Date.now() + 60_000'))
  await page.getByRole('button', { name: 'Remove' }).first().dblclick()
  await quantities().toEqual(['3'])
})
