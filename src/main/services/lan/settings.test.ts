import { randomInt } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { rows } from '../../testing/checks'
import { deviceAt, freePort, PINS } from '../../testing/lanServer'
import { page, useRestaurant } from '../../testing/restaurant'
import { log } from '../../utils/logService'
import { setSetting } from '../settings/settingsStore'
import { startKitchenServer, startKitchenServerIfEnabled, stopKitchenServer } from './kitchenServer'
import { setKitchenSettings, setShopSettings, setWaiterSettings } from './settings'

vi.mock('node:crypto', { spy: true })
useRestaurant()
afterEach(stopKitchenServer)

const { lan } = page
const STOPPED = { running: false, port: null, clients: 0, error: null }
const SAVES = { kitchen: setKitchenSettings, waiter: setWaiterSettings, shop: setShopSettings }
const stored = () => rows("SELECT key, value FROM app_settings WHERE key LIKE 'kitchen%' ORDER BY key")
const willDraw = (...numbers: number[]) => {
  for (const number of numbers) vi.mocked(randomInt).mockImplementationOnce(() => number)
}

function switchAllOn(): void {
  for (const role of ['kitchen', 'waiter', 'shop'] as const) SAVES[role]({ enabled: true, pin: PINS[role] })
}

describe('the settings', () => {
  it('reads defaults for what is missing or unusable, and keeps an old short PIN in force', async () => {
    expect(await lan.shop.getSettings()).toEqual({ enabled: false, pin: '', cash_account_id: null })
    setSetting('kitchen_server_port', '80')
    setSetting('kitchen_server_enabled', 'TRUE')
    setSetting('kitchen_pin', '1234')
    expect(await lan.kitchen.getSettings()).toEqual({ enabled: false, port: 3939, pin: '1234', weak_pin: true })
    await expect(lan.kitchen.setSettings({ pin: '1234' })).rejects.toThrow('The PIN must be 6 to 8 digits.')
    const { settings } = await lan.kitchen.setSettings({ pin: ' 01234567 ' })
    expect(settings).toEqual({ enabled: false, port: 3939, pin: '01234567', weak_pin: false })
  })

  it.each<[keyof typeof SAVES, object, string]>([
    ['kitchen', { port: 1023, pin: 'x' }, 'KITCHEN_PORT_INVALID'],
    ['kitchen', { port: 65_536 }, 'KITCHEN_PORT_INVALID'],
    ['kitchen', { port: 4000, pin: '123456789' }, 'KITCHEN_PIN_INVALID'],
    ['kitchen', { pin: null }, 'KITCHEN_PIN_INVALID'],
    ['kitchen', { pin: PINS.waiter }, 'KITCHEN_PIN_SAME_AS_WAITER'],
    ['kitchen', { pin: PINS.shop }, 'KITCHEN_PIN_SAME_AS_SHOP'],
    ['waiter', { pin: '12345a', regenerate: true }, 'WAITER_PIN_INVALID'],
    ['waiter', { pin: PINS.kitchen, enabled: false }, 'WAITER_PIN_SAME_AS_KITCHEN'],
    ['waiter', { pin: PINS.shop }, 'WAITER_PIN_SAME_AS_SHOP'],
    ['shop', { pin: '' }, 'SHOP_PIN_INVALID'],
    ['shop', { pin: PINS.waiter, enabled: false }, 'SHOP_PIN_CONFLICT'],
    ['shop', { regenerate: true, cash_account_id: 99 }, 'SHOP_CASH_ACCOUNT_INVALID'],
    ['shop', { cash_account_id: 0 }, 'SHOP_CASH_ACCOUNT_INVALID'],
  ])('refuses for the %s %j with %s and writes nothing', (role, data, code) => {
    switchAllOn()
    const before = stored()
    expect(() => SAVES[role](data)).toThrow(expect.objectContaining({ code }))
    expect(stored()).toEqual(before)
  })

  it.each(['kitchen', 'waiter', 'shop'] as const)('draws a PIN for the %s that no other role has', role => {
    const others = (['kitchen', 'waiter', 'shop'] as const).filter(other => other !== role)
    for (const other of others) SAVES[other]({ pin: PINS[other] })
    willDraw(...others.map(other => Number(PINS[other])), 42)
    expect(SAVES[role]({ enabled: true }).pin).toBe('000042')
    expect(SAVES[role]({ enabled: false })).toMatchObject({ enabled: false, pin: '000042' })
  })

  it('lets the kitchen take the PIN of a role that is off, which then cannot be switched on with it', () => {
    setWaiterSettings({ pin: PINS.waiter })
    setShopSettings({ pin: PINS.shop })
    setKitchenSettings({ pin: PINS.waiter })
    expect(() => setWaiterSettings({ enabled: true })).toThrow('cannot be the same')
    setKitchenSettings({ pin: PINS.shop })
    willDraw(7)
    expect(setShopSettings({ enabled: true }).pin).toBe('000007')
  })

  it("keeps the till's cash account until another is chosen, and takes only active ones", async () => {
    const { id } = await page.kasa.accounts.create({ name: 'Deli', account_type: 'kasa' })
    setShopSettings({ cash_account_id: id })
    await page.kasa.accounts.deactivate(id)
    expect(setShopSettings({ enabled: true }).cash_account_id).toBe(id)
    expect(setShopSettings({ cash_account_id: null }).cash_account_id).toBeNull()
    expect(() => setShopSettings({ cash_account_id: id })).toThrow('not valid')
  })
})

describe('starting and stopping', () => {
  it('starts only when told to, with a PIN of its own making, and remembers the choice', async () => {
    const port = await freePort()
    expect((await lan.kitchen.setSettings({ port })).status).toEqual(STOPPED)
    expect(await startKitchenServerIfEnabled()).toEqual(STOPPED)
    expect(await startKitchenServer()).toEqual({ ...STOPPED, error: 'KITCHEN_PIN_MISSING' })

    expect(await lan.start()).toEqual({ ...STOPPED, running: true, port })
    const { pin } = await lan.kitchen.getSettings()
    expect((await deviceAt(port).signIn('kitchen', pin)).status).toBe(200)
    await stopKitchenServer()
    expect((await startKitchenServerIfEnabled()).running).toBe(true)

    expect(await lan.stop()).toEqual(STOPPED)
    await expect(deviceAt(port).get('/')).rejects.toThrow('ECONNREFUSED')
    expect(await startKitchenServerIfEnabled()).toEqual(STOPPED)
  })

  it('reports a busy port in the status until another port is saved', async () => {
    const port = await freePort()
    const otherProgram = createServer().listen(port, '0.0.0.0')
    onTestFinished(() => void otherProgram.close())
    await once(otherProgram, 'listening')
    setKitchenSettings({ port })
    expect(await lan.start()).toEqual({ ...STOPPED, error: 'EADDRINUSE' })
    const samePort = await lan.kitchen.setSettings({ port })
    expect(samePort).toMatchObject({ settings: { enabled: true }, status: { error: 'EADDRINUSE' } })
    expect((await lan.kitchen.setSettings({ port: await freePort() })).status).toEqual(STOPPED)
  })

  it.each<[keyof typeof SAVES, object, number]>([
    ['kitchen', {}, 401],
    ['kitchen', { enabled: false }, 200],
    ['waiter', {}, 401],
    ['shop', { regenerate: true }, 401],
    ['shop', { enabled: false }, 401],
    ['shop', { cash_account_id: 1 }, 200],
  ])('after saving for the %s %j, a display that was signed in gets %i', async (role, data, status) => {
    switchAllOn()
    const display = deviceAt(setKitchenSettings({ port: await freePort() }).port)
    await lan.start()
    await display.signIn()
    expect((await lan[role].setSettings(data)).status.running).toBe(true)
    expect((await display.get('/api/orders')).status).toBe(status)
  })

  it('follows the last of several saves that overlap, and never competes with itself for the port', async () => {
    const logged = vi.spyOn(log, 'error')
    logged.mockClear()
    const phone = deviceAt(setKitchenSettings({ port: await freePort() }).port)
    await Promise.all([
      lan.start(),
      lan.waiter.setSettings({ enabled: true, pin: '555555' }),
      lan.start(),
      lan.waiter.setSettings({ pin: '666666' }),
    ])
    expect((await phone.signIn('waiter', '666666')).status).toBe(200)
    await Promise.all([lan.start(), lan.stop()])
    await expect(phone.get('/')).rejects.toThrow('ECONNREFUSED')
    expect(logged).not.toHaveBeenCalled()
  })
})
