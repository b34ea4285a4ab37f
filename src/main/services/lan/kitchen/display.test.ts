/*
 * Works the kitchen page in a browser against a LAN server started inside the test, and compares
 * what the page shows with the rows in the database. Orders are put in directly through the
 * restaurant helpers, so they reach the page by the server's regular check unless a tap or a new
 * connection brings them. Tests about ages and timeouts move the page's clock by hand, and some
 * intercept requests or put a relay in between to imitate a bad network.
 */
import { once } from 'node:events'
import { type AddressInfo, connect, createServer } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, it, onTestFinished } from 'vitest'
import { rows } from '../../../testing/checks'
import { doubleTap, enterPin, listenForTones, look, lookAndTap, useDeviceBrowser } from '../../../testing/deviceBrowser'
import { freePort, PINS, startLanServer } from '../../../testing/lanServer'
import { lines, type Order, payments, tabs, tabWith, useRestaurant } from '../../../testing/restaurant'
import { updateLine } from '../../restoran/tabs/tabRows'

/** The built kitchen page in a real browser. `npm test` builds it before. */

useRestaurant()
const openPage = useDeviceBrowser()

/**
 * Ten minutes, used as a check interval that doesn't come round during a test.
 */
const NEVER_MS = 600_000
/**
 * Polls the texts of all matching elements in page order. The whole list is compared, so an
 * element too many fails as well as one missing.
 */
const shown = (page: Page, selector: string) => expect.poll(() => page.locator(selector).allInnerTexts())
const tablesOn = (page: Page) => shown(page, '.ticket > header > b')
const press = (page: Page, name: string) => lookAndTap(page.getByRole('button', { name, exact: true }).first())
const statuses = () => rows('SELECT kitchen_status FROM open_tab_items ORDER BY id').flat()

async function send(table: string, ...orders: (Order | number)[]) {
  const tab = await tabWith(table, ...orders)
  await lines.sendToKitchen(tab.id)
  return tab
}

/** Its clock moves only when the test says so: a list fetched meanwhile would clear a message or put an age back. */
async function openBoard(port: number): Promise<Page> {
  const page = await openPage(port, 'kitchen')
  await page.getByLabel('PIN').waitFor()
  // Pausing can move the clock forward but not back, hence a moment ahead of now. From here on the
  // page's timers wait for `fastForward`.
  await page.clock.pauseAt(Date.now() + NEVER_MS)
  await enterPin(page, PINS.kitchen)
  await shown(page, '.connection').toEqual(['Live'])
  return page
}

it('signs in, follows the chosen language, and asks for the PIN again when the session is gone', async () => {
  // The port is fixed in advance because a second server has to take it over further down.
  const { port, server } = await startLanServer({ port: await freePort() })
  const page = await openPage(port, 'kitchen')
  await enterPin(page, '1')
  await shown(page, '.msg').toEqual(['Wrong PIN. Attempts left: 4'])
  await page.getByLabel('Language').selectOption('tr')
  await shown(page, 'main h1').toEqual(['Mutfak Ekranı'])
  await enterPin(page, PINS.kitchen)
  await shown(page, '.tickets').toEqual(['Bekleyen sipariş yok.'])
  await page.reload()
  await shown(page, '.connection').toEqual(['Canlı'])

  await server.stop()
  await shown(page, '.connection').toEqual(['Bağlantı yok'])
  // Signing out needs the server. Without it the page stays on the board and reports the lost
  // connection.
  await press(page, 'Çıkış')
  await shown(page, '.topbar .msg').toEqual(['Bağlantı yok'])
  // The new server doesn't know the old session, so the page that reconnects by itself is sent
  // back to the PIN.
  await startLanServer({ port })
  await shown(page, '.sign-in .msg').toEqual(['Oturum süresi doldu, PIN ile tekrar girin.'])

  await enterPin(page, PINS.kitchen)
  await press(page, 'Çıkış')
  // After a sign-out by choice the message stays empty, unlike after an expired session.
  await shown(page, '.sign-in .msg').toEqual([''])
})

it('beeps once for new tickets, never for the first list, and not while the sound is off', async () => {
  await send('1', 100)
  const page = await openPage((await startLanServer({ pollMs: 20 })).port, 'kitchen')
  const tones = await listenForTones(page)
  await enterPin(page, PINS.kitchen)
  await tablesOn(page).toEqual(['1'])
  await tabWith('2', 100)
  // This ticket is new to the page but already ready, so it appears without a tone.
  updateLine(2, { sent_at: new Date().toISOString(), kitchen_status: 'ready' })
  await tablesOn(page).toEqual(['1', '2'])
  expect(await tones()).toEqual([])

  await send('3', 100, 100)
  // One beep is two tones, 880 and then 1175. Two lines sent together are one ticket and so give
  // one beep.
  await expect.poll(tones).toEqual([880, 1175])
  // The button names the present state, so pressing "Sound on" turns the sound off. The reload
  // below shows that the choice is kept.
  await press(page, 'Sound on')
  await send('4', 100)
  await tablesOn(page).toEqual(['1', '2', '3', '4'])
  expect(await tones()).toHaveLength(2)
  await page.reload()
  await page.getByRole('button', { name: 'Sound off' }).waitFor()
})

it('shows markup as text, and counts the ages', async () => {
  // The tag would run a script if it were inserted as HTML, and `{{count}}` would change if the
  // text went through the translator's placeholders.
  const markup = '<img src=x onerror=alert(1)>{{count}}'
  const tab = await send('<i>8</i>', { name: markup, price_kurus: 100, units: 1.5 })
  await tabs.setInfo(tab.id, { notes: markup, guest_count: 6 })
  const now = Date.now()
  updateLine(1, { item_note: markup, sent_at: new Date(now - 200_000).toISOString() })
  const page = await openBoard((await startLanServer({ now: () => now })).port)
  await shown(page, '.ticket > header > :not(time), .remark, .order > p > *').toEqual([
    '<i>8</i>',
    '6 guests',
    `Note: ${markup}`,
    '1.5×',
    markup,
    'Waiting',
    markup,
  ])

  // The server's clock stands still, so its lists would put the age back.
  await page.route('**/{api/orders,events}', route => route.abort())
  // Sent 200 seconds ago plus 100 seconds makes 300, shown as 05:00.
  await page.clock.fastForward(100_000)
  await shown(page, '.ticket.warn time').toEqual(['05:00'])
  // Another 5700 seconds make 6000. Minutes run on past 60 instead of turning into hours.
  await page.clock.fastForward(5_700_000)
  await shown(page, '.ticket.late time').toEqual(['100:00'])
})

it('moves lines through their steps, one for each tap or double tap, and says why a step was refused', async () => {
  const tab = await send('1', 100, 100)
  const page = await openBoard((await startLanServer({ pollMs: NEVER_MS })).port)
  // After the first tap "Ready" stands where "Preparing" was. The second tap of a double tap must
  // not press it, or the line would skip a step.
  await doubleTap(page.getByText('Preparing').first(), () =>
    shown(page, '.order .btn').toEqual(['Ready', 'Undo', 'Preparing', 'Ready']),
  )
  expect(statuses()).toEqual(['preparing', null])

  await press(page, 'Ready')
  await page.locator('.order.done').waitFor()
  const sent = page.waitForRequest('**/api/items/status')
  await press(page, 'All ready')
  expect((await sent).postDataJSON()).toEqual({ item_ids: [2], status: 'ready' })
  await shown(page, '.ticket.done .btn').toEqual(['Undo', 'Undo'])

  // Closes the tab after the tap but before the request reaches the server, so the page acts on a
  // ticket that has just become out of date.
  await page.route('**/api/items/status', async route => {
    await payments.closeTab(tab.id, { payment_type: 'cash' })
    await route.continue()
  })
  await press(page, 'Undo')
  await shown(page, '.msg, .tickets').toEqual(['This tab is no longer open.', 'No pending orders.'])
})

it('keeps the keyboard on the card whose button was pressed', async () => {
  await send('1', 100)
  await send('2', 100)
  const page = await openBoard((await startLanServer()).port)
  await page.getByRole('button', { name: 'All ready' }).last().press('Enter')
  await shown(page, '.ticket.done:focus > header > b').toEqual(['2'])
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect.poll(statuses).toEqual([null, 'preparing'])
})

it('loses no tap that is in progress while its own card and the board change', async () => {
  await send('1', 100, 100)
  const page = await openBoard((await startLanServer({ pollMs: 20 })).port)
  await page.getByRole('button', { name: 'Preparing' }).first().hover()
  await look(page)
  // A browser gives a click only if press and release meet the same element. Redrawing the button
  // in between, for the new note or the new ticket, would lose the tap.
  await page.mouse.down()
  updateLine(2, { item_note: 'No salt' })
  await send('2', 100)
  await tablesOn(page).toEqual(['1', '2'])
  await page.mouse.up()
  await expect.poll(statuses).toEqual(['preparing', null, null])
})

it('keeps the tickets through answers that break off or never come, and finds back from a refused stream', async () => {
  await send('1', 100)
  const page = await openPage((await startLanServer({ pollMs: 20 })).port, 'kitchen')
  await page.route('**/events', route => route.fulfill({ status: 503 }))
  await enterPin(page, PINS.kitchen)
  await shown(page, '.connection').toEqual(['Backup link'])

  // Half a JSON text with status 200: the page must treat it as a failure and keep the list it
  // has.
  await page.route('**/api/orders', route => route.fulfill({ contentType: 'application/json', body: '{"orders":[' }))
  await page.clock.fastForward(3000)
  await shown(page, '.connection').toEqual(['Offline'])
  await tablesOn(page).toEqual(['1'])

  // This handler never answers. After ten seconds the page gives up, says so and enables the
  // button again.
  await page.route('**/api/items/status', () => {})
  await press(page, 'All ready')
  await page.clock.fastForward(10_000)
  await shown(page, '.msg, .ticket > .btn:enabled').toEqual(['The action could not be completed.', 'All ready'])

  await page.unroute('**/api/orders')
  await shown(page, '.connection').toEqual(['Backup link'])
  await page.unroute('**/events')
  await page.clock.fastForward(15_000)
  await shown(page, '.connection').toEqual(['Live'])
})

it('notices a stream that has died without a word, and opens another', async () => {
  const relay = await startRelay((await startLanServer({ pollMs: 20 })).port)
  const page = await openBoard(relay.port)
  await shown(page, '.tickets').toEqual(['No pending orders.'])
  // The connection stays open but silent, so the page gets neither an error nor an end and can
  // tell by the silence alone.
  relay.swallowOpenStreams()
  await send('1', 100)
  await page.clock.fastForward(15_000)
  await tablesOn(page).toEqual(['1'])
  await expect.poll(relay.streamCount).toBe(2)
})

async function startRelay(serverPort: number) {
  const mutes: (() => void)[] = []
  const relay = createServer(device => {
    const server = connect(serverPort, '127.0.0.1')
    device.pipe(server).pipe(device)
    // A muter is kept for connections that asked for the stream, so other requests still pass.
    // `resume` goes on reading and discarding, so the server notices nothing.
    device.on('data', bytes => bytes.includes('GET /events') && mutes.push(() => server.unpipe(device).resume()))
    // A socket error without a listener would be thrown and end the test run.
    for (const socket of [device, server]) socket.on('error', () => {})
  })
  await once(relay.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void relay.close())
  return {
    port: (relay.address() as AddressInfo).port,
    streamCount: () => mutes.length,
    swallowOpenStreams() {
      for (const mute of mutes) mute()
    },
  }
}
