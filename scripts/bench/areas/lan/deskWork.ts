import { setTimeout as wait } from 'node:timers/promises'
import { LAST_YEAR, TEN_YEARS } from '../../periods'
import type { Call, Stopwatch } from '../../stopwatch'

const PAUSE_MS = 50

/** The longest things that the desk does while the devices go on working. */
export const LONG_DESK_WORK: [what: string, Call][] = [
  ["ten years' cash", ['rapor.cashRange', TEN_YEARS]],
  ["ten years' sales", ['rapor.salesSummary', TEN_YEARS]],
  ["ten years' top products", ['rapor.topSelling', TEN_YEARS]],
  ["ten years' VAT", ['rapor.vatSummary', TEN_YEARS]],
  ['the year end', ['rapor.yearEnd', LAST_YEAR]],
  ["ten years' restaurant workbook", ['rapor.exportExcel', 'restoranReport', TEN_YEARS]],
  ["ten years' cash workbook", ['rapor.exportExcel', 'cashRange', TEN_YEARS]],
  ['a backup', ['backup.create']],
]

/** Repeats `action` until the desk has its answer, and answers the most milliseconds that it took. */
export async function slowestDuring(bench: Stopwatch, call: Call, action: () => Promise<number>): Promise<number> {
  const work = bench.send(call).then(() => true)
  let slowest = 0
  do slowest = Math.max(slowest, await action())
  while (!(await Promise.race([work, wait(PAUSE_MS, false)])))
  return slowest
}
