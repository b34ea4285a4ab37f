/*
 * Takes the firm's whole data folder through its two great upheavals, a restore on an empty folder
 * and a reset. Both tests run the real kitchen server and compare snapshots of all business rows,
 * the bytes of the photos and the orders on the kitchen display. The server and the database are
 * closed before the data folder changes, and the server is started again with new settings
 * afterwards.
 */
import fs from 'node:fs'
import path from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import type { KitchenOrders } from '../../../shared/api/lan/kitchen'
import { closeDatabase, statement } from '../../database/db'
import { startKitchenServer, stopKitchenServer } from '../../services/lan/kitchenServer'
import { deviceAt, freePort, PINS } from '../../testing/lanDevice'
import { useTestDatabase } from '../../testing/testDatabase'
import { page } from '../page'
import { businessRows } from './businessRows'
import { enterFirm, type Firm } from './firm'

/**
 * Every message box is answered with this, so no question waits for a user.
 */
const AGREE = 1
let firm: Firm

useTestDatabase()
beforeEach(async () => {
  vi.spyOn(desktop.dialogs, 'showMessageBox').mockResolvedValue(AGREE)
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-20T21:00') })
  firm = await enterFirm()
})
afterEach(async () => {
  await stopKitchenServer()
  vi.useRealTimers()
})

// The places are functions because they must be worked out after setDataFolder, inside the new
// folder and not the old one.
it.each([
  ['lies on a stick', () => path.join(dataFolder(), 'stick')],
  ['was copied into it', () => page.backup.folderPath()],
])('goes on in an empty data folder from a backup of a busy evening whose folder %s', async (_, newPlace) => {
  const { garden, party } = firm.restaurant
  const { waiter, kitchenOrders } = await startLanService()
  // The garden tab was read when it held only soup, so this is one portion of soup for the party's
  // tab.
  const order = { menu_item_id: garden.items[0]!.menu_item_id, quantity_milliunit: 1000, item_note: 'From the phone' }
  expect(await waiter.post(`/api/waiter/tabs/${party.id}/items`, order)).toMatchObject({ status: 201 })
  const evening = { rows: businessRows(), photos: await photos(), tabs: await page.restoran.tabs.list() }
  const orders = await kitchenOrders()
  // The display asks while the backup is being made and must get the same orders as before.
  const [backup, ordersMeanwhile] = await Promise.all([page.backup.create(), kitchenOrders()])
  expect(ordersMeanwhile).toEqual(orders)

  await stopKitchenServer()
  closeDatabase()
  setDataFolder(path.join(dataFolder(), 'new computer'))
  const copiedFolder = await newPlace()
  // The whole folder is copied, though the dialog then picks a single file from it.
  fs.cpSync(path.dirname(backup.path!), copiedFolder, { recursive: true })
  vi.spyOn(desktop.dialogs, 'showOpenDialog').mockResolvedValue([path.join(copiedFolder, path.basename(backup.path!))])
  expect(await page.backup.restoreFromFile()).toMatchObject({ success: true })

  expect({ rows: businessRows(), photos: await photos(), tabs: await page.restoran.tabs.list() }).toEqual(evening)
  // Settings are not among the business rows, so the company is checked on its own.
  expect(await page.app.company.get()).toMatchObject({ name: 'Liman Ticaret' })
  // A backup opens no door to the network.
  expect(await page.lan.kitchen.getSettings()).toMatchObject({ enabled: false, pin: '' })
  expect(await page.lan.waiter.getSettings()).toEqual({ enabled: false, pin: '' })
  expect(await (await startLanService()).kitchenOrders()).toEqual(orders)
  expect(await page.restoran.payments.closeTab(party.id)).toMatchObject({ status: 'closed', remaining_kurus: 0 })
})

it('empties every table and the kitchen display at a reset, and the firm can begin again', async () => {
  const { kitchenOrders } = await startLanService()
  // Names the tables whose rows meet the condition: first those without rows, later those that
  // kept some.
  const tables = (isWanted: (rows: unknown[]) => boolean) =>
    Object.entries(businessRows()).flatMap(([table, rows]) => (isWanted(rows) ? [table] : []))
  // No request writes this one.
  expect(
    tables(rows => rows.length === 0),
    'tables that the firm must fill',
  ).toEqual(['exchange_rates'])
  // With a row in here too, no table is empty beforehand, so finding it empty after the reset
  // means something.
  statement("INSERT INTO exchange_rates (currency, rate_date, rate, created_at) VALUES ('EUR', '', 1, '')").run()
  const { balanceKurus } = await page.kasa.balance()

  expect(await page.backup.resetAllData()).toMatchObject({ success: true })
  expect(tables(rows => rows.length > 0)).toEqual(['cash_accounts'])
  expect(await page.kasa.accounts.listAll()).toMatchObject([{ name: 'Ana Kasa', opening_balance_kurus: 0 }])
  expect(fs.existsSync(path.join(dataFolder(), 'emlak_photos'))).toBe(false)
  // The same signed-in display is still answered after the reset.
  expect(await kitchenOrders()).toEqual([])

  firm = await enterFirm()
  // The date stands still, so the same entries must give the same balance; cash left over from
  // before would raise or lower it.
  expect(await page.kasa.balance()).toMatchObject({ balanceKurus })
})

async function photos(): Promise<string[]> {
  const listed = await page.emlak.photos.list(firm.flats.aysesFlat.id)
  // The two pictures from letFlats. Without this, two empty lists would count as equal.
  expect(listed).toHaveLength(2)
  const contentOf = async (id: number) => Buffer.from(await (await page.emlak.photos.read(id)).bytes()).toString('hex')
  return Promise.all(listed.map(({ id }) => contentOf(id)))
}

/** The program's own server, but on the loopback, with a waiter and the kitchen signed in. */
async function startLanService() {
  // Settings are saved before the start. Kitchen and waiter share the one port but sign in as
  // separate devices.
  const port = await freePort()
  await page.lan.kitchen.setSettings({ enabled: true, pin: PINS.kitchen, port })
  await page.lan.waiter.setSettings({ enabled: true, pin: PINS.waiter })
  expect(await startKitchenServer({ host: '127.0.0.1' })).toMatchObject({ running: true })
  const [kitchen, waiter] = [deviceAt(port), deviceAt(port)]
  await kitchen.signIn('kitchen')
  await waiter.signIn('waiter')
  // Only table and items are kept, so nothing else in an order can upset the comparison.
  const kitchenOrders = async () =>
    ((await kitchen.get('/api/orders')).body as KitchenOrders).orders.map(({ table_no, items }) => ({
      table_no,
      items,
    }))
  return { waiter, kitchenOrders }
}
