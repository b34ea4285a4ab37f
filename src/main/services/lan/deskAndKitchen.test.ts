/*
 * Drives one long scenario through the built desktop program and a browser page acting as the
 * kitchen display, which the program serves on a port chosen in the test. The desk is worked
 * through its window and `window.api`, the display through its buttons, and each must show what
 * the other did. The steps build on one another: the backup is made while the soup still waits, so
 * the restore later undoes a visible change. The second start uses the same folder and port, so
 * settings and PIN have to come from disk.
 */
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, expect, it, onTestFinished } from 'vitest'
import { connect } from '../../../desktop/testing'
import { type TextKey, type TextParams, translate } from '../../../shared/translator'
import { startBuiltProgram } from '../../testing/builtProgram'
import { enterPin, listenForTones, lookAndTap, useDeviceBrowser } from '../../testing/deviceBrowser'
import { deviceAt, freePort } from '../../testing/lanDevice'

/** The built program in its real window, and a kitchen display beside it. `npm test` builds both before. */

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-kitchen-'))
const openPage = useDeviceBrowser()
const t = (key: TextKey, params?: TextParams) => translate('en', key, params)
afterAll(() => fs.promises.rm(folder, { recursive: true, force: true, maxRetries: 10 }))

it('takes an order to the kitchen and back, also while locked, after a restore and at the next start', async () => {
  const quit = start()
  const { ui, shell, close } = await connect(folder)
  const press = (name: string | RegExp) => ui.getByRole('button', { name }).first().click()
  const openTab = (label: TextKey) => ui.getByRole('tab', { name: t(label), exact: true }).click()
  // Waiting begins before the reload is triggered, or the navigation could be over before anyone
  // listens for it.
  const reloaded = ui.waitForNavigation()
  await ui.evaluate(async () => {
    await window.api.app.setup.setCompleted(true)
    await window.api.app.password.set('secret')
    const { menu, tabs, lines } = window.api.restoran
    const soup = await menu.items.create({ name: 'Soup', price_kurus: 85_00 })
    // Quantities are thousandths of a unit, so 1000 is one portion.
    await lines.add((await tabs.open({ table_no: 'Garden' })).id, { menu_item_id: soup.id, quantity_milliunit: 1000 })
    localStorage.setItem('language', 'en')
    // Deferred so that `evaluate` can return first; a reload inside it would destroy the context
    // it runs in and reject the call.
    setTimeout(() => location.reload())
  })
  await reloaded
  const unlock = async () => {
    await ui.getByPlaceholder(t('components.lock_placeholder'), { exact: true }).fill('secret')
    await shell.keyboard.press('Enter')
  }
  await unlock()

  const port = await freePort()
  await press(t('restoran.menu_title'))
  await openTab('restoran.kitchen_screen_tab')
  await ui.getByLabel(t('restoran.kitchen_screen_port'), { exact: true }).fill(String(port))
  await press(t('restoran.kitchen_screen_start'))
  await ui.getByText(t('restoran.kitchen_screen_saved')).waitFor()
  const pin = await ui.getByLabel(t('restoran.kitchen_screen_pin')).inputValue()

  const display = await openPage(port, 'kitchen')
  const tones = await listenForTones(display)
  await enterPin(display, pin)
  await display.getByText('No pending orders.').waitFor()
  await openTab('restoran.tab_tables')
  await press(/Garden/)
  await press(t('restoran.send_kitchen'))
  await ui
    .getByRole('dialog')
    .getByRole('button', { name: t('restoran.kitchen_close') })
    .click()
  await expect.poll(tones).toHaveLength(2)
  await ui.evaluate(() => window.api.backup.create())
  await lookAndTap(display.getByRole('button', { name: 'All ready' }))
  await ui.getByText(t('restoran.kitchen_ready_item'), { exact: true }).waitFor()

  await press(t('components.lock_now'))
  await ui.locator('.cover').waitFor()
  // The lock closes the desk's own API, while the display's Undo just below must still get
  // through.
  await expect(ui.evaluate(() => window.api.lan.kitchen.getSettings())).rejects.toThrow(t('errSystem.ipc_app_locked'))
  await lookAndTap(display.getByRole('button', { name: 'Undo' }))
  await display.locator('.order .alert').waitFor()
  await unlock()
  await ui.locator('.cover').waitFor({ state: 'detached' })

  // Not awaited here: the restore waits for the button in the dialog, which is pressed on the next
  // line. Awaiting it now would hang.
  const restored = ui.evaluate(async () => {
    const backups = await window.api.backup.list()
    return window.api.backup.restore(backups.find(backup => backup.backup_type === 'manual')!.id)
  })
  await shell.getByRole('button', { name: t('errSystem.backup_dlg_restore_btn'), exact: true }).click()
  expect(await restored).toMatchObject({ success: true })
  await display.getByText('Waiting').waitFor()
  await lookAndTap(display.getByRole('button', { name: 'All ready' }))
  await display.locator('.ticket.done').waitFor()

  await close()
  await quit()
  start()
  // The old session doesn't outlive the restart, but the PIN does: the same one signs in again on
  // the same port.
  await display.getByText('Session expired').waitFor()
  expect((await deviceAt(port).signIn('kitchen', pin)).status).toBe(200)
  expect(fs.readFileSync(path.join(folder, 'logs', 'main.log'), 'utf8')).not.toMatch(new RegExp(`${pin}|\\[kitchen\\]`))
}, 180_000)

/** Answers the way to end the program before the test does. */
function start(): () => Promise<void> {
  const program = startBuiltProgram(folder)
  // Listens from the start, so an exit that comes before `quit` is called isn't missed, and a
  // second `quit` returns at once.
  const ended = once(program, 'exit')
  const quit = async () => {
    program.kill()
    await ended
  }
  onTestFinished(quit)
  return quit
}
