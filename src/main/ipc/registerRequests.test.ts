/*
 * Registers all requests against a test database and then sends them through ask, as the page
 * would. The tests cover the lock, lists without filters, and moving a menu item with and without
 * a category.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../shared/api'
import { t } from '../i18n'
import { setLocked } from '../security/appLock'
import { ask } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { log } from '../utils/logService'
import { CHANNEL_SCHEMAS, LOCK_EXEMPT_CHANNELS } from './ipcHelper'
import { registerRequests } from './registerRequests'

useTestDatabase()
registerRequests()

beforeEach(() => {
  vi.spyOn(log, 'error').mockReturnValue()
  vi.spyOn(log, 'warn').mockReturnValue()
})
afterEach(() => setLocked(false))

// An area is attached group by group, so the compiler cannot tell that a whole group was left out.
test('every request of the table is attached, and stands behind the lock', async () => {
  setLocked(true)
  // The loop runs over the declared channels, not the attached ones, so a forgotten group is asked
  // too. The second argument of expect names the channel in a failure.
  for (const channel of CHANNEL_SCHEMAS.keys()) {
    if (LOCK_EXEMPT_CHANNELS.has(channel)) continue
    await expect(ask({ channel }), channel).rejects.toThrow(t('errSystem.ipc_app_locked'))
  }
})

test.each([api.emlak.properties.list, api.emlak.requests.list, api.restoran.menu.items.list])(
  '$channel lists without filters, but refuses filters that are no record',
  async request => {
    // No argument, null and an empty string all count as no filters.
    for (const args of [[], [null], ['']]) expect(await ask(request, ...args)).toEqual([])
    // Here the first argument is itself an empty array, which is an object but no record.
    await expect(ask(request, [])).rejects.toThrow('invalid arg[0]')
  },
)

test('a menu item moves in the whole menu, unless a category is named, also by its number', async () => {
  const { categories, items } = api.restoran.menu
  const drinks = (await ask(categories.create, { name: 'İçecekler' })) as { id: number }
  await ask(items.create, { name: 'Çay', price_kurus: 15_00, category_id: drinks.id })
  const ayran = (await ask(items.create, { name: 'Ayran', price_kurus: 25_00, category_id: drinks.id })) as {
    id: number
  }

  // Ayran was created after Çay, so it can move up past it, and then down again within the
  // category.
  expect(await ask(items.move, ayran.id, 'up')).toEqual({ success: true, moved: true })
  expect(await ask(items.move, ayran.id, 'down', drinks.id)).toEqual({ success: true, moved: true })
})
