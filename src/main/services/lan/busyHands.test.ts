import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { RoleName } from '../../../shared/api/lan/protocol'
import { rows } from '../../testing/checks'
import { enterPin, look, useDeviceBrowser } from '../../testing/deviceBrowser'
import { press, shown } from '../../testing/flakyWifi'
import { PINS, startLanServer } from '../../testing/lanServer'
import { page as desk, lines, menu, payments, tables, tabWith, useRestaurant } from '../../testing/restaurant'

/** Impatient fingers on three devices, while the desk changes the same table. VELMO_TAPS=500 makes a long evening of it. */

useRestaurant()
const openPage = useDeviceBrowser()

const TAPS = Number(process.env.VELMO_TAPS ?? 100)

interface Tap {
  /** The button that the finger set out for, and the one that it pressed: their dishes and labels. */
  aim: string
  hit: string | null
  /** The dishes whose rows this tap has written. */
  written: string[]
  /** From the look to the press, by the page's clock. */
  tookMs: number
}

/** On a busy machine a finger may take longer. Then it has seen the change. */
const SEEN_AFTER_MS = 400

const between = (least: number, most: number) => least + Math.random() * (most - least)
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

it('lets every tap count for what it was aimed at, or for nothing', async () => {
  for (const table of ['Garden', 'Terrace']) await tables.create(table)
  const { id } = await tabWith('Garden', ...['Soup', 'Tea', 'Fish'].map(name => ({ name, price_kurus: 1000 })))
  await lines.sendToKitchen(id, [1])
  const { port } = await startLanServer({ pollMs: 100 })
  const devices = await Promise.all([
    openDevice(port, 'waiter', 360, 740),
    openDevice(port, 'waiter', 800, 1280),
    openDevice(port, 'kitchen', 1280, 800),
  ])

  let isOver = false
  const desk = changeTheTable(id, () => isOver)
  const taps = (await Promise.all(devices.map(tapAway))).flat()
  isOver = true
  await desk
  const isStray = ({ aim, hit, written, tookMs }: Tap) =>
    tookMs < SEEN_AFTER_MS && ((hit && hit !== aim) || written.some(dish => !aim.includes(dish)))
  expect(taps.filter(isStray)).toEqual([])
  expect(taps.filter(({ hit }) => !hit).length).toBeLessThan(taps.length / 2)
}, 600_000)

interface Moment {
  role: RoleName
  open?(page: Page): Promise<unknown>
  /** The first of these is what the finger sets out for. */
  aim: string
  /** Puts something else in its place. */
  change(page: Page): unknown
}

let deliverOrder = () => {}

const MOMENTS: Record<string, Moment> = {
  'the line goes': {
    role: 'waiter',
    open: page => press(page, /^Garden/),
    aim: '.order .danger',
    change: () => lines.remove(1),
  },
  'the sheet closes with a late answer': {
    role: 'waiter',
    async open(page) {
      await page.route('**/items', route => {
        deliverOrder = () => route.continue()
      })
      for (const name of [/^Garden/, 'Add items', /^Garden 1/, 'Add']) await press(page, name)
      await look(page)
    },
    aim: '.sheet .foot .btn',
    change: () => deliverOrder(),
  },
  'the ticket leaves': {
    role: 'kitchen',
    aim: '.ticket .btn',
    change: () => payments.closeTab(1, { payment_type: 'cash' }),
  },
  'a search replaces the accounts': {
    role: 'shop',
    async open(page) {
      for (const name of [/^Olives/, 'Account (credit)']) await press(page, name)
    },
    aim: '.accounts .entry',
    change: page => page.keyboard.type('Ali'),
  },
  'the full list replaces the found products': {
    role: 'shop',
    async open(page) {
      await page.keyboard.type('olive')
      await shown(page, '.results b').toEqual(['Olives', 'Olive oil'])
    },
    aim: '.results .entry',
    async change(page) {
      await page.keyboard.press('Control+A')
      await page.keyboard.press('Delete')
    },
  },
}

it.each(Object.entries(MOMENTS))('lets a tap count for nothing when %s under the finger', async (_, moment) => {
  const { role, open, aim, change } = moment
  for (const table of ['Garden', 'Terrace']) {
    await tables.create(table)
    const { id } = await tabWith(
      table,
      ...[1, 2, 3, 4, 5, 6].map(number => ({ name: `${table} ${number}`, price_kurus: 1000 })),
    )
    if (role === 'kitchen') await lines.sendToKitchen(id)
  }
  for (const name of ['Bread', 'Olive oil', 'Olives']) {
    await desk.stok.products.create({ name, unit: 'adet', sale_price_kurus: 1000 })
  }
  for (const name of ['Ali', 'Zeynep']) await desk.cari.create({ name, account_type: 'customer' })
  const page = await openDevice((await startLanServer({ pollMs: 100 })).port, role, 360, 600)
  await open?.(page)
  const { x, y, width, height } = (await page.locator(aim).first().boundingBox())!
  const spot = [x + width / 2, y + height / 2] as const
  const nameThere = () => page.evaluate<string>(`nameOf(document.elementFromPoint(${spot}).closest('button'))`)
  const tap = async () => {
    await page.touchscreen.tap(...spot)
    return page.evaluate<string | null>('[hit, hit = null][0]')
  }
  const aimed = await nameThere()
  await page.evaluate('hit = null')
  await page.clock.pauseAt(await page.evaluate<number>('Date.now() + 1000'))
  await change(page)
  // Long enough for the page to ask again, and shorter than the moment in which no tap counts.
  await expect.poll(() => page.clock.runFor(250).then(nameThere)).not.toBe(aimed)
  const successor = await nameThere()
  expect(await tap()).toBeNull()
  await look(page)
  expect(await tap()).toBe(successor)
})

it.each([
  ['waiter', [/^24/], 'Open table', 'Add items'],
  ['waiter', [/^10/, 'Release table'], 'Release table', '17'],
  ['shop', [/^Olives/], 'Account (credit)', 'Ali'],
] as const)('lets a brisk tap count for what the last one brought up (%s, %s)', async (role, earlier, last, next) => {
  for (let number = 10; number < 30; number++) await tables.create(String(number))
  await tabWith('10')
  await desk.stok.products.create({ name: 'Olives', unit: 'adet', sale_price_kurus: 1000 })
  await desk.cari.create({ name: 'Ali', account_type: 'customer' })
  const page = await openDevice((await startLanServer()).port, role, 360, 600)
  for (const name of earlier) await press(page, name)
  await look(page)
  await page.clock.pauseAt(await page.evaluate<number>('Date.now() + 1000'))
  // Else the answer would come in the very moment of the tap.
  await page.route('**/api/waiter/tabs**', async route => {
    await page.clock.runFor(50)
    await route.continue()
  })
  await page.getByRole('button', { name: last }).last().tap()
  const button = page.getByRole('button', { name: next })
  await button.waitFor()
  await page.clock.runFor(150)
  await button.tap()
  expect(await page.evaluate('hit')).toContain(next)
})

it('keeps found products for the next tap, until the next search is typed over the last one', async () => {
  for (const name of ['Bread', 'Olive oil', 'Olives']) {
    await desk.stok.products.create({ name, unit: 'adet', sale_price_kurus: 1000 })
  }
  const page = await openDevice((await startLanServer()).port, 'shop', 360, 600)
  await page.keyboard.type('olive')
  await shown(page, '.results b').toEqual(['Olives', 'Olive oil'])
  await look(page)
  await page.clock.pauseAt(await page.evaluate<number>('Date.now() + 1000'))
  for (const name of ['Olives', 'Olive oil']) {
    await page.locator('.results .entry', { hasText: name }).tap()
    expect(await page.evaluate('[hit, hit = null][0]')).toContain(name)
    await page.clock.runFor(1000)
  }
  await page.keyboard.type('bread')
  await page.clock.runFor(300)
  await shown(page, '.results b').toEqual(['Bread'])
})

async function openDevice(port: number, role: RoleName, width: number, height: number): Promise<Page> {
  const page = await openPage(port, role, { viewport: { width, height }, hasTouch: true, isMobile: true })
  // The pages look for changes twenty times as often, so that many fall between the look and the tap.
  await page.evaluate(
    '{ const { setInterval } = window; window.setInterval = (tick, ms) => setInterval(tick, ms / 20) }',
  )
  await enterPin(page, PINS[role])
  await page.locator('.topbar').waitFor()
  await page.evaluate(`{
    window.nameOf = button =>
      [
        button.closest('.sheet')?.querySelector('h2'),
        ...(button.closest('.order, .ticket')?.querySelectorAll('b') ?? []),
        button.querySelector('b') ?? button,
      ]
        .map(node => node?.textContent.replace(/^[\\d.]+× | \\(\\d+\\)$/g, ''))
        .join()
    window.hit = null
    window.tookMs = 0
    document.getElementById('app').addEventListener('click', ({ target }) => {
      const button = target.closest('button')
      if (!button) return
      hit = nameOf(button)
      tookMs = performance.now() - window.lookedAt
    }, true)
  }`)
  return page
}

/** Looks, aims, and taps when the finger has arrived, 150 to 450 ms after the last time. */
async function tapAway(page: Page): Promise<Tap[]> {
  const taps: Tap[] = []
  page.on('request', request => {
    if (request.method() === 'POST') taps.at(-1)!.written = dishesOf(request.url(), request.postDataJSON())
  })
  let tappedAt = Date.now()
  while (taps.length < TAPS) {
    const pause = between(150, 450)
    await wait(between(0, pause / 2))
    const target = await chooseButton(page)
    if (!target) continue
    await wait(Math.max(0, tappedAt + pause - Date.now()))
    tappedAt = Date.now()
    const tap: Tap = { aim: target.name, hit: null, written: [], tookMs: 0 }
    taps.push(tap)
    await page.touchscreen.tap(target.x, target.y)
    Object.assign(tap, await page.evaluate('({ hit: [hit, hit = null][0], tookMs })'))
  }
  return taps
}

function chooseButton(page: Page): Promise<{ name: string; x: number; y: number } | null> {
  return page.evaluate(`{
    window.lookedAt = performance.now()
    const inSight = [...document.querySelectorAll('button:enabled')].flatMap(button => {
      const { x, y, width, height } = button.getBoundingClientRect()
      const spot = { x: x + width * (0.1 + 0.8 * Math.random()), y: y + height * (0.1 + 0.8 * Math.random()) }
      // On the menu nothing changes, so one finger in ten goes there.
      const isWanted = !(Math.random() < 0.9 ? /Sign out|Release|Add items/ : /Sign out|Release/).test(button.textContent)
      return isWanted && button.contains(document.elementFromPoint(spot.x, spot.y)) ? { name: nameOf(button), ...spot } : []
    })
    inSight[Math.floor(Math.random() * inSight.length)] ?? null
  }`)
}

function dishesOf(url: string, body: { item_ids?: number[] }): string[] {
  const ids = /items\/(\d+)/.exec(url)?.[1] ?? body.item_ids?.join() ?? ''
  const ofLines = `SELECT menu_item_id FROM open_tab_items WHERE id IN (${ids})`
  return rows(`SELECT name FROM menu_items WHERE id IN (${ofLines})`).flat() as string[]
}

/** Dishes come, go, and get notes that push the others down. Each has a name of its own, so that none is mistaken. */
async function changeTheTable(tabId: number, isOver: () => boolean): Promise<void> {
  for (let number = 1; !isOver(); number++) {
    await wait(between(50, 400))
    const unsent = rows('SELECT id FROM open_tab_items WHERE is_deleted = 0 AND sent_at IS NULL').flat() as number[]
    const line = unsent[Math.floor(Math.random() * unsent.length)]
    if (line === undefined || unsent.length < 6) {
      const { id } = await menu.items.create({ name: `Dish ${number}.`, price_kurus: 1000 })
      await lines.add(tabId, { menu_item_id: id, quantity_milliunit: 1000 })
    } else if (number % 10 === 0) await lines.sendToKitchen(tabId, [line])
    else if (number % 2 === 0) await lines.remove(line)
    else await lines.setNote(line, 'no salt '.repeat(between(1, 20)))
  }
}
