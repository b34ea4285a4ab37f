import { beforeEach, expect, test, vi } from 'vitest'
import { api, logger } from '../../shared/api'
import type { Request } from '../../shared/api/contract'
import { getLanguage, setLanguage, t } from '../i18n'
import { setLocked } from '../security/appLock'
import { ask, askFrom } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { log } from '../utils/logService'
import { registerAppIpc } from './appIpc'
import {
  assertSafeNumericFields,
  CHANNEL_SCHEMAS,
  LOCK_EXEMPT_CHANNELS,
  safeHandle,
  toRendererError,
} from './ipcHelper'

useTestDatabase()

const logged = vi.spyOn(log, 'error').mockReturnValue()
vi.spyOn(log, 'warn').mockReturnValue()

registerAppIpc()

beforeEach(() => {
  setLocked(false)
  logged.mockClear()
})

test('only the program’s own page is answered', async () => {
  await expect(askFrom('file:///other/index.html', api.app.getInfo)).rejects.toThrow(
    t('errSystem.ipc_untrusted_origin'),
  )
  await expect(ask(api.app.getInfo)).resolves.toMatchObject({ appName: 'Velmo Ön Rudoreze' })
})

test('while locked, just the lock screen’s requests are answered', async () => {
  await ask(api.app.password.set, 'gizli')
  await ask(api.app.lock)
  await expect(ask(api.app.vat.isEnabled)).rejects.toThrow(t('errSystem.ipc_app_locked'))
  expect(logged).not.toHaveBeenCalled()

  expect(await ask(api.app.password.isSet)).toEqual({ isSet: true })
  expect(await ask(api.app.company.get)).toMatchObject({ name: '' })
  expect(LOCK_EXEMPT_CHANNELS.size).toBe(11)

  expect(await ask(api.app.password.verify, 'gizli')).toEqual({ valid: true })
  expect(await ask(api.app.vat.isEnabled)).toBe(false)
  await ask(api.app.password.remove, 'gizli')
})

test.each<{ request: Request; accepted: unknown[]; refused: unknown[] }>([
  { request: api.app.idleLock.set, accepted: [0, 1440], refused: [1441, 2.5, '5', undefined] },
  {
    request: api.app.currency.set,
    accepted: [
      { reset: true, symbol: 5 },
      { symbol: '€', code: 'EUR' },
    ],
    refused: [{ symbol: '€' }, null],
  },
  {
    request: api.app.company.set,
    accepted: [{ logo: null }, { phone: null }],
    refused: [{ logo: 'data:' }, { name: 5 }, []],
  },
])('$request.channel checks its argument', async ({ request, accepted, refused }) => {
  for (const value of accepted) await expect(ask(request, value)).resolves.toMatchObject({ success: true })
  for (const value of refused) await expect(ask(request, value)).rejects.toThrow('invalid arg[0]')
})

test('a secret is in no message and no log line', async () => {
  await ask(api.app.password.set, 'gizli-şifre')
  for (const value of [['gizli-yeni'], { new_kurus: 'gizli-yeni' }]) {
    await expect(ask(api.app.password.set, value, 'gizli-şifre')).rejects.toThrow('(hidden)')
  }
  await expect(ask(api.app.password.set, 'gizli-yeni', 'gizli-yanlış')).rejects.toThrow(
    t('errSystem.app_wrong_password'),
  )
  expect(logged).toHaveBeenCalledTimes(3)
  expect(JSON.stringify(logged.mock.calls)).not.toMatch(/gizli-/)
  await ask(api.app.password.remove, 'gizli-şifre')
})

test('a request without rules never runs', async () => {
  const handler = vi.fn()
  safeHandle('app:unknown', handler)
  await expect(ask({ channel: 'app:unknown' })).rejects.toThrow('[IPC] app:unknown: no schema defined for channel')
  expect(handler).not.toHaveBeenCalled()
  expect(CHANNEL_SCHEMAS.has('app:unknown')).toBe(false)
})

test('a language switch reaches the core’s own texts', async () => {
  await ask(api.app.setLanguage, 'en')
  expect(getLanguage()).toBe('en')
  await expect(ask(api.app.setLanguage, 'de')).rejects.toThrow('invalid arg[0]')
  setLanguage('tr')
})

test('the page’s log lines are taken up to a length', async () => {
  await ask(logger.error, { message: 'a' })
  expect(logged).toHaveBeenCalledWith('[Renderer]', { message: 'a' })
  await expect(ask(logger.error, 'x'.repeat(16_385))).rejects.toThrow('invalid arg[0]')
  const cycle: Record<string, unknown> = {}
  cycle.self = cycle
  await expect(ask(logger.error, cycle)).rejects.toThrow('invalid arg[0]')
})

test('amounts are whole kuruş, quantities whole thousandths, three levels deep', () => {
  const scan = (value: unknown) => () => assertSafeNumericFields('x', value)
  for (const price_kurus of [12.5, -1, '100', Number.NaN]) {
    expect(scan({ lines: [{ price_kurus }] })).toThrow("[IPC] x: invalid amount 'price_kurus'")
  }
  expect(scan({ quantity_milliunit: 0.5 })).toThrow("invalid quantity 'quantity_milliunit'")
  expect(scan({ quantity_milliunit: -500, price_kurus: null })).not.toThrow()
  expect(scan({ a: { b: { c: { price_kurus: 1.5 } } } })).toThrow()
  expect(scan({ a: { b: { c: { d: { price_kurus: 1.5 } } } } })).not.toThrow()
})

test.each([
  [{ code: 'EBUSY' }, 'errSystem.ipc_file_locked'],
  [{ code: 'ENOSPC' }, 'errSystem.ipc_disk_full'],
  [{ code: 'ENOENT' }, 'errSystem.ipc_generic_error'],
  [{ code: 'SQLITE_BUSY' }, 'errSystem.ipc_generic_error'],
  [{ message: String.raw`open C:\Users\a` }, 'errSystem.ipc_generic_error'],
  [{ message: "failed at '/home/a/b'" }, 'errSystem.ipc_generic_error'],
  [{ message: 'see https://x' }, 'errSystem.ipc_generic_error'],
  [{ message: 'alış/satış yok' }, null],
  [{ code: 'KITCHEN_PIN_INVALID', message: 'PIN geçersiz.' }, null],
] as const)('%o reaches the page as %s', (failure, key) => {
  const error = Object.assign(new Error(), failure)
  expect(toRendererError(error).message).toBe(key ? t(key) : error.message)
})
