/*
 * Starts the built program on a temporary folder with the firm's books and walks through its
 * views, once for each pair of language and theme. The walk gathers views with their faults, and
 * the expectations come afterwards, so one run reports the faults of all views together. The last
 * tests plant a fault in the page and expect the walker to notice it. All tests share one window
 * and one error collector that is emptied by each reading, so they have to run one after another.
 */
import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { setDataFolder, setLogFolder } from '../../../desktop/paths'
import { connect, type RunningWindow } from '../../../desktop/testing'
import { type TextKey, translate } from '../../../shared/translator'
import { closeDatabase } from '../../database/db'
import { startBuiltProgram } from '../../testing/builtProgram'
import { logFilePath } from '../../utils/logService'
import { businessRows } from '../firm/businessRows'
import { enterFirm } from '../firm/firm'
import { page } from '../page'
import { OPENING_BUTTONS } from './openingButtons'
import { startWalk, type View, watchErrors } from './walk'

/** The built program with the firm's books, walked through every page, tab, report, detail, form and dialog. */

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-screens-'))
let program: ChildProcess
let programWindow: RunningWindow
let takeErrors: () => string[]

beforeAll(async () => {
  // It is noon there. After a midnight on the way, the reports of the day would be empty.
  const hoursPastNoon = new Date().getUTCHours() - 12
  // The signs of these zones are reversed: Etc/GMT+3 lies three hours behind UTC. At 15 UTC the
  // difference is 3 and the local hour 12; at 8 UTC it is -4, and Etc/GMT-4 gives 12 again.
  process.env.TZ = `Etc/GMT${hoursPastNoon < 0 ? '' : '+'}${hoursPastNoon}`
  setDataFolder(folder)
  setLogFolder(path.join(folder, 'logs'))
  await enterFirm()
  await page.backup.create()
  closeDatabase()

  program = startBuiltProgram(folder)
  programWindow = await connect(folder)
  takeErrors = watchErrors(programWindow, logFilePath())
  // What has to scroll anywhere does so in the smallest window.
  await programWindow.shell.setViewportSize({ width: 960, height: 600 })
  await programWindow.shell.emulateMedia({ reducedMotion: 'reduce' })
}, 180_000)

afterAll(async () => {
  // The window may be missing if the setup failed before it connected.
  await programWindow?.close()
  program.kill()
  // The folder is removed only after the process has ended, as it could still be writing there.
  await once(program, 'exit')
  await fs.promises.rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

it.each([
  ['tr', 'light'],
  ['en', 'dark'],
] as const)(
  'shows every view without an error, a missing text or a barrier: %s, %s',
  { timeout: 900_000 },
  async (language, theme) => {
    const { ui, shell } = programWindow
    const t = (key: TextKey) => translate(language, key)
    // Taken before the walk, to show afterwards that pressing all those buttons changed no
    // business data.
    const booksBefore = businessRows()
    const walk = await startWalk(ui, takeErrors, language, theme)
    const views: View[] = []
    for await (const view of walk.everyView()) views.push(view)

    expect(views.flatMap(({ place, faults }) => faults.map(fault => `${place.join(' > ')}: ${fault}`))).toEqual([])
    const reports = views.filter(({ place }) => place[0] === t('menu.reports'))
    expect(reports.filter(({ emptyLists }) => emptyLists.length > 0)).toEqual([])
    expect(businessRows(), 'a button that was taken for one that only opens').toEqual(booksBefore)

    // A walk that lost its way would find no fault either.
    const places = views.map(({ place }) => place)
    for (const way of DEEP_WAYS) expect(places).toContainEqual(way.map(t))
    expect(OPENING_BUTTONS.filter(key => !places.some(place => place.includes(t(key))))).toEqual([])

    expect(await shell.locator('html').getAttribute('lang')).toBe(language)
    expect(await shell.locator('iframe').getAttribute('title')).toBe(await ui.title())
  },
)

/**
 * Keys, not labels, so that the same ways hold in both languages. A way must match a view's place
 * in full, from the page to the last control pressed.
 */
const DEEP_WAYS: TextKey[][] = [
  ['menu.help'],
  ['menu.accounts', 'common.detail', 'common.edit'],
  ['menu.tourism', 'turizm.tab_otel', 'common.detail', 'turizm.tahsilat_btn'],
  ['restoran.menu_title', 'restoran.tab_cost', 'restoran.maliyet_view_ingredients', 'common.edit'],
  ['menu.reports', 'raporlar.tab_turizm', 'raporlar.sub_vize', 'raporlar.show_report'],
]

// The timer lets the error escape as a page error instead of failing the evaluate call. The caught
// rejection leaves just the line in the log to be found.
it.each([
  ['page error: Broken', 'setTimeout(() => { throw new Error("Broken") })'],
  ['error in the log', 'window.api.cari.delete(1).catch(() => {})'],
  ['no text: kasa.no_such_text', 'document.querySelector("h1").append(" kasa.no_such_text")'],
  ['no text: {{name}}', 'document.querySelector("h1").title = "Delete {{name}}"'],
])('notices: %s', async (fault, spoil) => {
  const walk = await startWalk(programWindow.ui, takeErrors, 'en', 'light')
  await programWindow.ui.evaluate(spoil)
  // Polled, since errors reach the collector some time after the script has run.
  await expect.poll(walk.findFaults, { timeout: 30_000 }).toContainEqual(expect.stringContaining(fault))
})
