/*
 * Starts the built program once in a temporary folder and drives its real window through first
 * start, data entry, locking, reports and backup. These tests share one process, one window and
 * one database, so they depend on their order: the setup comes first, and later tests work with
 * the language and data left by earlier ones. Tests about starting and quitting launch further
 * processes, mostly with folders of their own, so that the shared one keeps running.
 */
import { type ChildProcess, execFile } from 'node:child_process'
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { promisify } from 'node:util'
import Database from 'better-sqlite3'
import type { Frame } from 'playwright-core'
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest'
import { connect, type RunningWindow } from '../desktop/testing'
import { type TextKey, translate } from '../shared/translator'
import { DB_FILE_NAME } from './database/db'
import { startBuiltProgram } from './testing/builtProgram'

/** The built program in its real window, used as a shop owner would on the first day. `npm test` builds it before. */

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'Velmo Ön Rudoreze '))
/**
 * Turkish, because the first test picks that language in the setup.
 */
const t = (key: TextKey) => translate('tr', key)
let program: ChildProcess
let programWindow: RunningWindow
let ui: Frame

beforeAll(async () => {
  program = start()
  programWindow = await connect(folder)
  ui = programWindow.ui
})

afterAll(async () => {
  // The window is undefined if connecting failed; the process must be stopped even then.
  await programWindow?.close()
  program.kill()
  // The folder is removed only after the process has ended, as an open file can block its removal
  // on some systems.
  await once(program, 'exit')
  await fs.promises.rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

it('leads through the first start and opens on a home page with the sample data', async () => {
  await button('Türkçe').click()
  // The menu belongs to the shell around the page, so it is looked up there and not in ui. Its
  // Turkish text shows that the choice reached the main process as well.
  await programWindow.shell.getByText(t('app_menu.file'), { exact: true }).waitFor()
  await heading(t('setupWizard.welcome_title')).waitFor()
  // Each click on next must lead to the heading of the step named here, so five clicks go from the
  // welcome to the last step. The checkbox exists only on the sample step.
  for (const step of ['currency', 'company', 'cash', 'sample', 'done'] as const) {
    await button(t('setupWizard.next')).click()
    await heading(t(`setupWizard.${step}_title`)).waitFor()
    if (step === 'sample') await ui.getByRole('checkbox').check()
  }
  await button(t('setupWizard.finish')).click()
  await heading(t('components.header_titles.dashboard')).waitFor()
  await ui.getByText(translate('tr', 'setupWizard.sample_tx_income', { n: 5 })).waitFor()
})

// Both rows mean 1 March to 4 March 2026, with the month first in English and the day first in
// Turkish. The last value is 31 February, which does not exist. Turkish comes last because its
// language stays stored, and the later tests look for Turkish labels.
it.each([
  ['en', '3/1/2026', '030426', '2/31/2026'],
  ['tr', '1.3.2026', '4 3 26', '31.2.2026'],
] as const)('stores what is typed over a date or a number: %s', async (language, arrival, departure, noDate) => {
  const { keyboard } = programWindow.shell
  const text = (key: TextKey) => translate(language, key, { symbol: translate(language, 'currency.symbol') })
  // Nothing is cleared before typing, so the click alone must make the new text replace the old.
  const typeOver = async (label: TextKey, typed: string) => {
    await ui.getByLabel(text(label)).click()
    await keyboard.type(typed)
  }
  // The stored language takes effect when the page is loaded again.
  await ui.evaluate(stored => void Object.assign(localStorage, stored), { language })
  await ui.goto(ui.url())
  await button(text('menu.tourism')).click()
  await ui.getByRole('tab', { name: text('turizm.tab_otel') }).click()
  await button(text('turizm.otel_add_btn')).click()
  // No field is clicked first: the opened form must already have the focus in its name field.
  await keyboard.type('Taş Konak')
  await typeOver('turizm.otel_field_checkin', arrival)
  // Tab has to lead from the arrival to the departure date, which is then typed without a click.
  await keyboard.press('Tab')
  await keyboard.type(departure)
  await typeOver('turizm.otel_field_rooms', '2')
  await typeOver('turizm.otel_field_price', '12000')
  await keyboard.press('Enter')
  await button(text('common.edit')).first().click()
  const stay = { check_in_date: '2026-03-01', check_out_date: '2026-03-04', room_count: 2 }
  // Amounts are stored in hundredths, so the typed 12000 becomes 1,200,000.
  expect(newestStay()).toMatchObject({ ...stay, price_per_night_kurus: 12_000_00 })

  await typeOver('turizm.otel_field_price', '777')
  await typeOver('turizm.otel_field_checkout', noDate)
  await keyboard.press('Enter')
  await ui.getByText(text('common.date_invalid')).waitFor()
  // Typed without a click again: after the refusal the focus must be on the wrong date.
  await keyboard.type(departure)
  await keyboard.press('Enter')
  await button(text('turizm.otel_add_btn')).waitFor()
  // The price typed before the refused attempt is kept and saved with the corrected date.
  expect(newestStay()).toMatchObject({ ...stay, price_per_night_kurus: 777_00 })
})

/**
 * Reads the row with the highest id straight from the database file, past the program. The
 * connection is opened anew for each call and is read-only, so it sees what was last committed and
 * changes nothing.
 */
function newestStay(): unknown {
  const books = new Database(path.join(folder, DB_FILE_NAME), { readonly: true })
  const stay = books.prepare('SELECT * FROM hotel_reservations ORDER BY id DESC').get()
  books.close()
  return stay
}

it('locks the screen, refuses a wrong password and opens for the right one', async () => {
  await button(t('menu.settings')).click()
  await ui.getByRole('tab', { name: t('ayarlar.nav_security') }).click()
  await ui.getByLabel(t('ayarlar.label_pw'), { exact: true }).fill('gizli söz')
  await ui.getByLabel(t('ayarlar.label_pw_confirm'), { exact: true }).fill('gizli söz')
  await button(t('ayarlar.btn_set_pw')).click()
  await button(t('components.lock_now')).first().click()

  const password = ui.getByPlaceholder(t('components.lock_placeholder'), { exact: true })
  await password.fill('yanlış')
  await password.press('Enter')
  await ui.getByText(t('components.lock_error')).waitFor()
  // Calls the core directly, without the lock screen, to show that the core itself refuses while
  // locked.
  await expect(ui.evaluate(() => window.api.cari.list({}))).rejects.toThrow(translate('tr', 'errSystem.ipc_app_locked'))
  await password.fill('gizli söz')
  await password.press('Enter')
  await heading(t('components.header_titles.ayarlar')).waitFor()
  // After unlocking, the focus must be on some element again; otherwise activeElement is the body
  // and keys lead nowhere.
  await expect.poll(() => ui.evaluate(() => document.activeElement?.tagName)).not.toBe('BODY')
})

it('makes a report in a reader process, and the daily backup once the window is there', async () => {
  const report = await ui.evaluate(() => window.api.rapor.cariBalance({}))
  expect(report.length).toBeGreaterThan(0)
  await expect.poll(() => ui.evaluate(() => window.api.backup.list())).toMatchObject([{ backup_type: 'auto' }])
})

it('runs once for each data folder', async () => {
  // This second process uses the same folder, finds the lock taken and quits with code 0, while
  // the first has no exit code yet.
  const [code] = await once(start(), 'exit')
  expect(code).toBe(0)
  expect(program.exitCode).toBeNull()
})

it('takes no amount that is not a number for an empty one', async () => {
  // Both values have the type number, so a check of the type alone would accept them.
  for (const amount of ['NaN', 'Infinity']) {
    const saving = ui.evaluate(`window.api.cari.create({ name: 'Ay', opening_balance_kurus: ${amount} })`)
    await expect(saving).rejects.toThrow(`invalid amount 'opening_balance_kurus' — ${amount}`)
  }
})

it.skipIf(process.platform === 'win32')('keeps its folder private, and all data in one file after a quit', async () => {
  const ownFolder = path.join(folder, 'quit')
  // The folder exists beforehand with wider rights, so the last expectation shows that the program
  // narrows them to the owner.
  fs.mkdirSync(ownFolder, { mode: 0o755 })
  const quitting = startBuiltProgram(ownFolder)
  onTestFinished(() => void quitting.kill())
  const ownWindow = await connect(ownFolder)
  await ownWindow.ui.evaluate(() => window.api.cari.create({ name: 'The last entry' }))
  // A backup that is still being written keeps the file open like this.
  const reader = new Database(path.join(ownFolder, DB_FILE_NAME), { readonly: true })
  // The query makes the connection really read the file before the program is told to quit.
  reader.pragma('user_version')
  quitting.kill()
  await once(quitting, 'exit')

  const copy = path.join(folder, 'copied by hand.sqlite')
  // Only the main file is copied. An entry that was still in a separate write-ahead log would be
  // missing from the copy.
  fs.copyFileSync(path.join(ownFolder, DB_FILE_NAME), copy)
  reader.close()
  const copied = new Database(copy)
  expect(copied.prepare('SELECT name FROM cari_accounts').all()).toEqual([{ name: 'The last entry' }])
  copied.close()
  expect(fs.statSync(ownFolder).mode & 0o777).toBe(0o700)
})

// Elsewhere the system shows a box that waits for an answer.
it.runIf(process.platform === 'linux').each([
  ['without a browser', { VELMO_BROWSER: '/nowhere' }, translate('en', 'desktop.browserMissing')],
  ['with a broken browser', { VELMO_BROWSER: '/bin/false' }, translate('en', 'desktop.browserFailed')],
  [
    'without its data folder',
    { VELMO_E2E_USER_DATA: import.meta.filename },
    translate('en', 'errSystem.start_failed_data_folder', { path: import.meta.filename }),
  ],
])('says what to do when it cannot start %s', async (_case, variables, advice) => {
  const ownFolder = path.join(folder, 'failed-start')
  // The variables of the case come last and override the rest: the third one replaces the data
  // folder with the path of a file. The empty display variables leave no screen for a box, so the
  // advice is expected on stderr.
  const env = { ...process.env, DISPLAY: '', WAYLAND_DISPLAY: '', VELMO_E2E_USER_DATA: ownFolder, ...variables }
  const failed = promisify(execFile)(process.execPath, ['dist/main/main.js'], { env })
  await expect(failed).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining(advice) })
})

it.skipIf(process.platform === 'win32')('ends when it is told to, also while its browser is silent', async () => {
  const ownFolder = path.join(folder, 'silent')
  const browser = path.join(folder, 'silent-browser')
  // The script writes its process id beside itself, and exec keeps that id for the sleep, so the
  // file names the process to look for later.
  fs.writeFileSync(browser, '#!/bin/sh\necho $$ > "$0.pid"\nexec sleep 600\n', { mode: 0o755 })
  const waiting = startBuiltProgram(ownFolder, { VELMO_BROWSER: browser })
  // Once the database file exists, the start has got as far as opening the books, and the window
  // is still missing.
  await expect.poll(() => fs.existsSync(path.join(ownFolder, DB_FILE_NAME))).toBe(true)
  waiting.kill()
  // Code 0 and no signal mean that the program quit by itself and was not cut off by the kill.
  expect(await once(waiting, 'exit')).toEqual([0, null])
  const browserId = Number(fs.readFileSync(`${browser}.pid`, 'utf8'))
  await expect.poll(() => isRunning(browserId)).toBe(false)
})

/**
 * Signal 0 sends nothing and only asks whether the process exists; the call throws when it does
 * not.
 */
function isRunning(processId: number): boolean {
  try {
    return process.kill(processId, 0)
  } catch {
    return false
  }
}

/**
 * Each call uses the same folder, which the test for a second start relies on.
 */
function start(): ChildProcess {
  // A system whose own letters are plain ASCII: the folder's name has others.
  return startBuiltProgram(folder, { LC_ALL: 'C' })
}

/**
 * The exact name keeps a button whose label merely contains the text from matching.
 */
function button(name: string) {
  return ui.getByRole('button', { name, exact: true })
}

function heading(name: string) {
  return ui.getByRole('heading', { name, exact: true })
}
