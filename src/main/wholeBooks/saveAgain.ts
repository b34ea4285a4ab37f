import assert from 'node:assert/strict'
import fc from 'fast-check'
import { type Step, step } from './area'
import { all, pick } from './choices'
import { page } from './page'

/** A user opens a record and saves it as it is, in either language: what was paid of each open item stays with it. */
export function saveAgain(save: (record: number) => Promise<unknown>): Step {
  return step({ record: pick, language: fc.constantFrom('tr', 'en') }, async ({ record, language }) => {
    await page.app.setLanguage(language)
    const before = openItems()
    await save(record)
    assert.deepEqual(openItems(), before, 'the open items after a record was saved again')
  })
}

function openItems(): object[] {
  return all(`
    SELECT id, cari_account_id, transaction_date, due_date, amount_kurus, settled_amount_kurus FROM cari_transactions
    WHERE is_deleted = 0 AND is_cancelled = 0 AND transaction_type NOT IN ('collection', 'payment')
      AND amount_kurus > settled_amount_kurus`)
}
