import type { Page } from 'playwright-core'
import { beforeEach, expect, it } from 'vitest'
import { rows } from '../../../testing/checks'
import { doubleTap, enterPin, look, lookAndTap, useDeviceBrowser } from '../../../testing/deviceBrowser'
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
import { lines, payments, tables, tabWith, useRestaurant } from '../../../testing/restaurant'

/** The built waiter's page in a real browser. `npm test` builds it before. */

useRestaurant()
const openPage = useDeviceBrowser()

let wifi: FlakyWifi
let page: Page

const count = (from: string) => rows(`SELECT COUNT(*) FROM ${from}`)[0]![0]
const linesShown = () => shown(page, '.order > .entry > b')
const goToTable = (name: string) => press(page, new RegExp(`^${name} `))
const hide = (isHidden: boolean) =>
  page.evaluate(`Object.defineProperty(document, 'hidden', { value: ${isHidden}, configurable: true })`)

/** The page counts as hidden, so it polls only when a test lets it. */
async function poll(): Promise<void> {
  await hide(false)
  await page.clock.fastForward(5000)
  await hide(true)
}

async function pick(dish: string): Promise<void> {
  await press(page, 'Add items')
  await press(page, new RegExp(`^${dish}`))
}

async function fillSheet(opener: string, text: string): Promise<void> {
  await press(page, opener)
  await page.getByRole('textbox').fill(text)
  await page.keyboard.press('Enter')
}

// Table 3 has a sent soup and an unsent tea, table 8 an empty tab, table 9 is free.
beforeEach(async () => {
  for (const name of ['3', '8', '9']) await tables.create(name)
  await tabWith('3', { name: 'Soup', price_kurus: 95_00 }, { name: 'Tea', price_kurus: 20_00 })
  await lines.sendToKitchen(1, [1])
  await tabWith('8')
  wifi = await startBehindFlakyWifi()
  page = await openPage(wifi.port, 'waiter')
  await page.setViewportSize({ width: 390, height: 760 })
  await hide(true)
  await enterPin(page, PINS.waiter)
  await page.getByText('115.00').waitFor()
})

interface Write {
  table?: string
  prepare?(): Promise<void>
  tap(): Promise<void>
  /** The rows that it makes; there is one when it is done. */
  made: string
  /** Done twice, it would order twice. */
  adds?: true
}

const WRITES = {
  open: {
    tap: () => goToTable('9').then(() => press(page, 'Open table')),
    made: "open_tabs WHERE table_no = '9'",
  },
  add: {
    table: '3',
    prepare: () => pick('Soup'),
    tap: () => press(page, 'Add'),
    made: 'open_tab_items WHERE id > 2',
    adds: true,
  },
  'raise a sent line': {
    table: '3',
    tap: () => lookAndTap(page.getByRole('button', { name: '+' }).first()),
    made: 'open_tab_items WHERE id > 2',
    adds: true,
  },
  'raise an unsent line': {
    table: '3',
    tap: () => press(page, '+'),
    made: 'open_tab_items WHERE quantity_milliunit = 2000',
  },
  note: { table: '3', tap: () => fillSheet('Note', 'weak'), made: "open_tab_items WHERE item_note = 'weak'" },
  delete: { table: '3', tap: () => press(page, 'Delete'), made: 'open_tab_items WHERE is_deleted' },
  'cancel request': {
    table: '3',
    tap: () => fillSheet('Request cancel', 'cold'),
    made: "open_tab_items WHERE cancel_request_reason = 'cold'",
  },
  send: { table: '3', tap: () => press(page, /^Send/), made: 'open_tab_items WHERE id = 2 AND sent_at NOT NULL' },
  release: {
    table: '8',
    tap: () => press(page, 'Release table').then(() => press(page, 'Release table')),
    made: 'open_tabs WHERE is_deleted',
  },
} satisfies Record<string, Write>

it.each(mishaps(WRITES))('%s: the Wi-Fi %s, and it is repeated %s', async (name, fault, repeat) => {
  const { table, prepare, tap, made, adds }: Write = WRITES[name]
  const tapAndWait = () => Promise.all([page.waitForResponse(answer => answer.request().method() === 'POST'), tap()])
  const walkThere = async () => {
    if (table) await goToTable(table)
    await prepare?.()
  }
  await walkThere()
  const deliverHeld = await wifi.lose(page, fault, tap)
  const hasArrived = arrivesFirst(fault, repeat)
  if (hasArrived) await deliverHeld()
  expect(count(made)).toBe(Number(hasArrived))

  if (repeat === 'after a new sign-in') {
    await wifi.signInAgainAfter(page, 'waiter', tap)
    // On the way back the waiter sees what has arrived.
    if (!hasArrived) await walkThere().then(tapAndWait)
  } else if (repeat === 'after a minute' && adds) {
    await letAMinutePass(page)
    const postsBefore = wifi.posts.length
    // By this the reloaded tab can be told from the old one.
    await lines.setQuantity(2, 3000)
    await page.clock.pauseAt(await page.evaluate<number>('Date.now() + 1000'))
    await tap()
    await linesShown().toEqual(['1× Soup', '3× Tea', ...(hasArrived ? ['1× Soup'] : [])])
    // The next tap follows at once, and was not meant for the line that now lies there.
    await page.getByRole('button', { name: '+' }).first().click()
    await page.clock.resume()
    await shown(page, '.sheet, .msg:visible').toEqual([])
    expect(wifi.posts).toHaveLength(postsBefore)
    await look(page)
    if (!hasArrived) await (prepare?.() ?? Promise.resolve()).then(tapAndWait)
  } else {
    if (repeat === 'after a minute') await letAMinutePass(page)
    await tapAndWait()
  }
  if (!hasArrived) await deliverHeld()
  expect(count(made)).toBe(1)
})

it('lets no kept id swallow the next order', async () => {
  await goToTable('3')
  await wifi.lose(page, 'drops the answer', () => press(page, /^Send/))
  await pick('Soup')
  await wifi.lose(page, 'drops the answer', () => press(page, 'Add'))
  await shown(page, '.sheet .msg').toEqual(['Offline'])
  await press(page, 'Cancel')
  await press(page, 'Back')
  await linesShown().toHaveLength(3)
  await pick('Soup')
  await press(page, 'Add')
  await shown(page, '.msg').toEqual(['Soup added.'])
  await press(page, 'Back')
  await press(page, 'Send to kitchen (2)')
  await shown(page, '.msg').toEqual(['2 items sent to the kitchen.'])
  expect(count('open_tab_items WHERE sent_at NOT NULL')).toBe(4)
})

it('says "Offline" until a refresh succeeds', async () => {
  await Promise.all([wifi.plan('holds the answer', /GET .*tables/), poll()])
  await page.clock.fastForward(10_000)
  await shown(page, '.msg:visible').toEqual(['Offline'])
  await poll()
  await shown(page, '.msg:visible').toEqual([])
})

it('drops the late answers for another table and for an older state', async () => {
  const late = async (deliver: () => unknown) => {
    await Promise.all([page.waitForEvent('requestfinished'), deliver()])
    await page.clock.runFor(100)
  }
  const [tableThree] = await Promise.all([wifi.plan('holds the answer', /GET .*tabs\/1/), goToTable('3')])
  await press(page, 'Back')
  await goToTable('8')
  await shown(page, '.orders').toEqual(['No items yet.'])
  await late(tableThree)
  await shown(page, 'h1, .orders').toEqual(['8', 'No items yet.'])

  await press(page, 'Back')
  await goToTable('3')
  await linesShown().toHaveLength(2)
  const [olderState] = await Promise.all([wifi.plan('holds the answer', /GET .*tabs\/1/), poll()])
  await press(page, '+')
  await linesShown().toEqual(['1× Soup', '2× Tea'])
  await late(olderState)
  expect(await page.locator('.order > .entry > b').allTextContents()).toEqual(['1× Soup', '2× Tea'])
})

it('saves a note after the action that is under way, and shows its markup as text', async () => {
  await goToTable('3')
  const [deliver] = await Promise.all([wifi.plan('holds the answer', /^POST/), press(page, '+')])
  await fillSheet('Note', '<img src=x>')
  expect(count('open_tab_items WHERE item_note NOT NULL')).toBe(0)
  deliver()
  await shown(page, '.remark').toEqual(['<img src=x>'])
  await linesShown().toEqual(['1× Soup', '2× Tea'])
})

it('keeps a half-typed note through a poll, and closes its sheet with the tab', async () => {
  await lines.setNote(2, 'weak\nhot')
  await goToTable('3')
  await press(page, 'Note')
  expect(await page.getByRole('textbox').inputValue()).toBe('weak, hot')
  await page.getByRole('textbox').fill('')
  await page.keyboard.type('no su')
  await lines.setQuantity(2, 1500)
  await poll()
  await linesShown().toEqual(['1× Soup', '1.5× Tea'])
  await page.keyboard.type('gar')
  expect(await page.getByRole('textbox').inputValue()).toBe('no sugar')
  await payments.closeTab(1, { payment_type: 'cash' })
  await poll()
  await shown(page, 'h1, .msg, .sheet').toEqual(['Tables', 'This tab is no longer open.'])
})

it('does not let a double tap on "Save" reach the send button under it', async () => {
  await goToTable('3')
  await press(page, 'Note')
  await page.getByRole('textbox').fill('weak')
  await doubleTap(page.getByText('Save'), () => shown(page, '.remark').toEqual(['weak']))
  await press(page, '+')
  await linesShown().toEqual(['1× Soup', '2× Tea'])
  expect(count('open_tab_items WHERE sent_at NOT NULL')).toBe(1)
})
