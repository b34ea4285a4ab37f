import type { Database } from 'better-sqlite3'

interface Movement {
  id: number
  transaction_type: string
  amount_kurus: number
}

interface Side {
  items: string[]
  settledBy: string
  /** The account's opening balance type that makes its opening movement an item of this side. */
  opening: string
}

const SIDES: Side[] = [
  { items: ['debt', 'adjustment'], settledBy: 'collection', opening: 'debt' },
  { items: ['credit'], settledBy: 'payment', opening: 'credit' },
]

/** For files from before settlements were kept: matches what was collected and paid with the oldest items. */
export function backfillSettlements(db: Database): void {
  const settle = accountSettler(db)
  const accounts = db
    .prepare(
      `SELECT DISTINCT cari_account_id FROM cari_transactions
       WHERE is_deleted = 0 AND is_cancelled = 0 AND transaction_type != 'opening'`,
    )
    .pluck()
    .all() as number[]
  for (const account of accounts) settle(account, 'none')
}

/** For files from before opening balances were items of their own: settles their accounts again, opening first. */
export function backfillOpeningSettlements(db: Database): void {
  const settle = accountSettler(db)
  const reset = db.prepare('UPDATE cari_transactions SET settled_amount_kurus = 0 WHERE cari_account_id = ?')
  const accounts = db
    .prepare(
      `SELECT id, opening_balance_type AS opening FROM cari_accounts
       WHERE opening_balance_type IN ('debt', 'credit')
         AND id IN (SELECT cari_account_id FROM cari_transactions
                    WHERE transaction_type = 'opening' AND is_deleted = 0 AND is_cancelled = 0)`,
    )
    .all() as { id: number; opening: string }[]
  for (const { id, opening } of accounts) {
    reset.run(id)
    settle(id, opening)
  }
}

/** The cash book keeps no more of a card number than its last four digits. */
export function maskCardNumbers(db: Database): void {
  const update = db.prepare('UPDATE cash_transactions SET card_no = ? WHERE id = ?')
  const rows = db.prepare('SELECT id, card_no FROM cash_transactions WHERE card_no IS NOT NULL').all()
  for (const { id, card_no } of rows as { id: number; card_no: string }[]) {
    const masked = card_no.replace(/\D/g, '').slice(-4) || null
    if (masked !== card_no) update.run(masked, id)
  }
}

/**
 * The program's rule for settling an account as it stood in these releases; it must not follow later changes of the
 * services.
 */
function accountSettler(db: Database): (account: number, openingBalanceType: string) => void {
  const movementsOf = db.prepare(
    `SELECT id, transaction_type, amount_kurus FROM cari_transactions
     WHERE cari_account_id = ? AND is_deleted = 0 AND is_cancelled = 0
     ORDER BY transaction_type != 'opening', transaction_date, id`,
  )
  const update = db.prepare('UPDATE cari_transactions SET settled_amount_kurus = ? WHERE id = ?')
  return (account, openingBalanceType) => {
    const movements = movementsOf.all(account) as Movement[]
    for (const side of SIDES) {
      const isItem = ({ transaction_type }: Movement) =>
        side.items.includes(transaction_type) || (transaction_type === 'opening' && side.opening === openingBalanceType)
      let poolKurus = movements
        .filter(movement => movement.transaction_type === side.settledBy)
        .reduce((sum, movement) => sum + movement.amount_kurus, 0)
      for (const item of movements.filter(isItem)) {
        const settledKurus = Math.min(poolKurus, item.amount_kurus)
        if (settledKurus <= 0) continue
        update.run(settledKurus, item.id)
        poolKurus -= settledKurus
      }
    }
  }
}
