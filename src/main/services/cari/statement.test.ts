import fs from 'node:fs'
import { expect, it, vi } from 'vitest'
import { desktop } from '../../../desktop'
import { api } from '../../../shared/api'
import type { ExportResult } from '../../../shared/api/files'
import { setLanguage, t } from '../../i18n'
import { registerCariIpc } from '../../ipc/cariIpc'
import { ask } from '../../testing/ownPage'
import { useTestDatabase } from '../../testing/testDatabase'
import { setCompany } from '../settings/companySettings'
import { cancelCariTransaction, createCariAccount, createCariTransaction } from './cariService'

useTestDatabase()
registerCariIpc()

/** The statement's page as text, one table row or paragraph a line. */
async function printed(cariAccountId: number, range = {}): Promise<string[]> {
  const print = vi.spyOn(desktop, 'printToPdf').mockResolvedValue(Buffer.from('%PDF'))
  vi.spyOn(desktop, 'openPath').mockResolvedValue('no viewer')
  const { filePath } = (await ask(api.cari.exportStatement, cariAccountId, range)) as ExportResult
  expect(fs.readFileSync(filePath, 'utf8')).toBe('%PDF')
  return print.mock
    .lastCall![0].replace(/<style>[\s\S]*?<\/style>/g, '')
    .replace(/<\/td>\n(?=<td)/g, '|')
    .replace(/<[^>]+>/g, '')
    .split('\n')
    .filter(Boolean)
}

it('lists the live movements of the period by day with a running balance, above the whole current balance', async () => {
  setLanguage('en')
  setCompany({ name: 'Star & Co' })
  const { id } = createCariAccount({ name: '<b>Ay</b>' })
  const post = (transaction_type: 'debt' | 'collection' | 'payment', amount_kurus: number, day: string) =>
    createCariTransaction({
      cari_account_id: id,
      transaction_type,
      amount_kurus,
      transaction_date: `2026-05-${day}`,
      description: `a < ${day}`,
    }).id
  post('payment', 137_500, '09')
  post('collection', 200_000, '05')
  post('debt', 62_500, '05')
  post('debt', 100_000, '01')
  cancelCariTransaction(post('debt', 7, '05'))

  const page = await printed(id, { date_from: '2026-05-02' })
  expect(page).toContain('Star &amp; Co')
  expect(page).toContain('Period: 2026-05-02 — ...')
  expect(page).toContain('Account Name: &lt;b&gt;Ay&lt;/b&gt;')
  expect(page.filter(line => line.includes('|'))).toEqual([
    '2026-05-05|Collection|a &lt; 05||2,000.00|2,000.00 (We Owe)',
    '2026-05-05|Receivable Entry|a &lt; 05|625.00||1,375.00 (We Owe)',
    '2026-05-09|Payment|a &lt; 09|1,375.00||0.00 (We Are Owed)',
  ])
  expect(page).toContain('Current Balance: We Are Owed: $1,000.00')

  const before = await printed(id, { date_to: '2020-01-01' })
  expect(before).toContain('No transactions found.')
  expect(before).toContain('Current Balance: We Are Owed: $1,000.00')
  await expect(ask(api.cari.exportStatement, 99, {})).rejects.toThrow(t('errCore.cari_cari_not_found'))
})

it('begins below zero for an account that was owed money at its opening', async () => {
  setLanguage('en')
  const { id } = createCariAccount({ name: 'Ay', opening_balance_kurus: 500, opening_balance_type: 'credit' })
  const [opening] = (await printed(id)).filter(line => line.includes('|'))
  expect(opening?.split('|').slice(-3)).toEqual(['', '5.00', '5.00 (We Owe)'])
})

it('prints each movement of a long statement once', async () => {
  setLanguage('en')
  const { id } = createCariAccount({ name: 'Ay' })
  const numbers = Array.from({ length: 250 }, (_, i) => String(i + 1))
  for (const description of numbers) {
    createCariTransaction({ cari_account_id: id, transaction_type: 'debt', amount_kurus: 100, description })
  }
  const rows = (await printed(id)).filter(line => line.includes('|')).map(line => line.split('|'))
  expect(rows.map(cells => cells[2])).toEqual(numbers)
  expect(rows.at(-1)?.at(-1)).toBe('250.00 (We Are Owed)')
})
