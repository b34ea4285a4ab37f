import fc from 'fast-check'
import { type Area, step } from '../area'
import { amount, chosen, dayIn, optionalPick, pick, shown } from '../choices'
import { page } from '../page'
import { accountOrNone } from './cari'

/** A cheque counts on its account from the day it is written there until it turns out to pay nothing. */
const COUNTS = `checks.is_deleted = 0 AND status <> 'cancelled' AND NOT (status = 'bounced' AND check_type = 'issued')`

export const cek: Area = {
  mixesWith: ['cari', 'kasa'],
  ledgers: { checks: 'is_deleted' },

  steps: {
    enterCheck: step(
      { check_type: fc.constantFrom('received', 'issued'), amount_kurus: amount, account: optionalPick },
      ({ account, ...check }) =>
        page.cek.create({
          ...check,
          issue_date: dayIn(0),
          due_date: dayIn(30),
          cari_account_id: accountOrNone(account),
        }),
    ),
    editCheck: step(
      { check: pick, amount_kurus: fc.option(amount, { freq: 2 }), account: optionalPick },
      async ({ check, amount_kurus, account }) => {
        const stored = chosen(await page.cek.list({}), check)
        await page.cek.update(stored.id, {
          ...stored,
          amount_kurus: amount_kurus ?? stored.amount_kurus,
          cari_account_id: accountOrNone(account),
        })
      },
    ),
    moveCheck: step(
      { check: pick, status: fc.constantFrom('cleared', 'bounced', 'cancelled') },
      ({ check, status }) => page.cek.updateStatus(chosen(shown('checks', `status = 'pending'`), check), status),
      { weight: 2 },
    ),
    deleteCheck: step({ check: pick }, ({ check }) => page.cek.delete(chosen(shown('checks'), check))),
  },

  owns: {
    cash_transactions: [{ rows: 'SELECT cash_transaction_id FROM checks', allows: ['description'] }],
    cari_transactions: [
      // A movement that was written at the clearing belongs to the cheque's cash row.
      {
        rows: 'SELECT cari_transaction_id FROM checks EXCEPT SELECT related_cari_transaction_id FROM cash_transactions',
      },
      { rows: 'SELECT bounce_cari_transaction_id FROM checks' },
    ],
  },

  faults: {
    'a cheque and its movement differ': `
      SELECT checks.id FROM checks JOIN cari_transactions movement ON movement.id = checks.cari_transaction_id
      WHERE movement.is_cancelled = (${COUNTS}) OR movement.amount_kurus <> checks.amount_kurus
        OR movement.cari_account_id <> checks.cari_account_id
        OR movement.transaction_type <> CASE check_type WHEN 'received' THEN 'collection' ELSE 'payment' END`,
    'a bounced cheque and the debt it left differ': `
      SELECT checks.id FROM checks JOIN cari_transactions debt ON debt.id = bounce_cari_transaction_id
      WHERE debt.is_cancelled <> checks.is_deleted OR debt.amount_kurus <> checks.amount_kurus
        OR debt.cari_account_id <> checks.cari_account_id`,
    'a cheque and its money differ': `
      SELECT id FROM checks WHERE (status = 'cleared' AND is_deleted = 0) <> EXISTS (
        SELECT 1 FROM cash_transactions cash
        WHERE cash.id = checks.cash_transaction_id AND cash.is_cancelled = 0 AND cash.amount_kurus = checks.amount_kurus)`,
    'a pending cheque of a deleted account': `
      SELECT checks.id FROM checks JOIN cari_accounts account ON account.id = cari_account_id
      WHERE account.is_deleted = 1 AND checks.is_deleted = 0 AND status = 'pending'`,
  },

  async takeBack() {
    for (const id of shown('checks')) await page.cek.delete(id)
  },
}
