import { once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import { Worker } from 'node:worker_threads'
import Database from 'better-sqlite3'
import { beforeEach, expect, it, vi } from 'vitest'
import { desktop } from '../../desktop'
import { rows } from '../testing/checks'
import { rawConnection, startLanServer } from '../testing/lanServer'
import { page, useRestaurant } from '../testing/restaurant'
import { holdRequests, whenReleased } from './heldRequests'
import { CURRENT_SCHEMA_VERSION } from './migrations'

/** What the desk and a till ask while a restore or a reset is under way. */

useRestaurant()

let backup: string
const accounts = () => rows('SELECT name FROM cari_accounts').flat()
const sales = () => rows('SELECT total_kurus FROM sales').flat()

beforeEach(async () => {
  vi.spyOn(desktop.dialogs, 'showMessageBox').mockReset().mockResolvedValue(1)
  vi.spyOn(desktop.dialogs, 'showErrorBox').mockResolvedValue()
  vi.spyOn(desktop.dialogs, 'showOpenDialog').mockImplementation(async () => [backup])
  await page.stok.products.create({ name: 'Olives', unit: 'adet', sale_price_kurus: 10_00 })
  backup = (await page.backup.create()).path!
  await page.cari.create({ name: 'Newer than the backup' })
})

/** Goes on once the user has agreed; the work itself has then hardly begun. */
async function begin(replace: () => Promise<unknown>): Promise<{ end: Promise<unknown> }> {
  const end = replace()
  await vi.waitFor(() => expect(desktop.dialogs.showMessageBox).toHaveResolved())
  await wait(1)
  return { end }
}

it.each([
  ['a restore', page.backup.restoreFromFile, ['Saved meanwhile']],
  ['a restore that fails', restoreOfLaterRelease, ['Newer than the backup', 'Saved meanwhile']],
  ['a reset', page.backup.resetAllData, ['Saved meanwhile']],
])('the desk reads and saves only after %s, but can be locked meanwhile', async (_, replace, expected) => {
  const { end } = await begin(replace)
  const saving = page.cari.create({ name: 'Saved meanwhile' })
  const listing = page.backup.list()
  expect(await page.app.lock()).toEqual({ locked: false })
  expect(accounts()).toEqual(['Newer than the backup'])

  await Promise.all([end, saving])
  expect(accounts()).toEqual(expected)
  expect(await listing).toEqual(await page.backup.list())
})

it("a till's sales wait too, also one that had only begun to arrive, but not one that the till has given up", async () => {
  const { till, head, body } = await signedInTill()
  const [slow, impatient] = [await rawConnection(till), await rawConnection(till)]
  for (const { socket } of [slow, impatient]) socket.write(head)
  const repeated = { ...JSON.parse(body), request_id: 'sold-twice' }
  await till.post('/api/shop/sales', repeated)

  const { end } = await begin(page.backup.restoreFromFile)
  for (const { socket } of [slow, impatient]) socket.write(body)
  const sold = till.post('/api/shop/sales', repeated)
  await wait(50)
  impatient.socket.destroy()
  expect(sales()).toEqual([10_00])

  await end
  expect((await sold).status).toBe(200)
  await vi.waitFor(() => expect(slow.received).toContain('200 OK'))
  expect(accounts()).toEqual([])
  expect(sales()).toEqual([10_00, 10_00])
})

it('notices a till that gives up while the core is too busy to listen', async () => {
  const { till, head, body } = await signedInTill()
  const impatient = new Worker(
    `const { address, request } = require('node:worker_threads').workerData
    setTimeout(() => {
      const socket = require('node:net').connect(address)
      socket.write(request, () => setTimeout(() => socket.destroy(), 50))
    }, 50)`,
    { eval: true, workerData: { address: till.address, request: head + body } },
  )
  await holdRequests(async () => {
    await once(impatient, 'online')
    for (const end = Date.now() + 500; Date.now() < end; );
    return { success: true }
  })
  await whenReleased()
  await till.get('/api/shop/info')
  expect(sales()).toEqual([])
})

async function signedInTill() {
  const till = (await startLanServer()).device()
  await till.signIn('shop')
  const body = JSON.stringify({ items: [{ product_id: 1, quantity: 1 }], payment_type: 'cash' })
  const headers = [`Cookie: ${till.cookie()}`, 'Content-Type: application/json', `Content-Length: ${body.length}`]
  return { till, head: ['POST /api/shop/sales HTTP/1.1', ...headers, '', ''].join('\r\n'), body }
}

function restoreOfLaterRelease(): Promise<unknown> {
  const file = new Database(backup)
  file.exec(`UPDATE app_settings SET value = '${CURRENT_SCHEMA_VERSION + 1}' WHERE key = 'schema_version'`)
  file.close()
  return page.backup.restoreFromFile()
}
