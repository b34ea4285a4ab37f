import { afterEach, beforeEach, vi } from 'vitest'
import type { CashEntryInput } from '../../shared/api/kasa'
import { setLanguage } from '../i18n'
import { page } from '../wholeBooks/page'
import { rows } from './checks'
import { useTestDatabase } from './testDatabase'

/** A travel office on 7 March 2026, in English, with two customers, an agency and a bank account. */

export const TODAY = '2026-03-07'
export const [AYSE, KEMAL, AGENCY] = [1, 2, 3]
export const [TILL, BANK] = [1, 2]

export function useTravelBooks(): void {
  useTestDatabase()
  beforeEach(async () => {
    setLanguage('en')
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${TODAY}T12:00`) })
    await page.cari.create({ name: 'Ayşe' })
    await page.cari.create({ name: 'Kemal' })
    await page.cari.create({ name: 'Ege Tur', account_type: 'agency' })
    await page.kasa.accounts.create({ name: 'Bank', account_type: 'banka' })
  })
  afterEach(() => {
    vi.useRealTimers()
    setLanguage('tr')
  })
}

/** The live cash rows in the order of their writing. */
export function cashRows(columns = 'category, amount_kurus'): unknown[][] {
  return liveRows('cash_transactions', columns)
}

export function movements(columns = 'cari_account_id, transaction_type, amount_kurus'): unknown[][] {
  return liveRows('cari_transactions', columns)
}

/** As the cash book's form sends it: the whole row. */
export async function editCashRow(id: number, change: Partial<CashEntryInput>): Promise<void> {
  const row = (await page.kasa.get(id))!
  await page.kasa.update(id, { ...row, cari_account_id: row.related_cari_account_id, ...change })
}

export function enterCash(entry: Partial<CashEntryInput> & { amount_kurus: number }) {
  return page.kasa.create({ transaction_type: 'income', transaction_date: TODAY, ...entry })
}

function liveRows(table: string, columns: string): unknown[][] {
  return rows(`SELECT ${columns} FROM ${table} WHERE is_cancelled = 0 ORDER BY id`)
}
