import type { Database } from 'better-sqlite3'
import { translationsFor } from '../../i18n'
import { todayLocal } from '../../utils/dateUtils'

interface BouncedCheck {
  id: number
  check_no: string | null
  cari_account_id: number
  amount_kurus: number
  updated_at: string
}

/**
 * Links bounced cheques of older releases to the debt that bouncing them wrote, wherever exactly one debt fits exactly
 * one cheque.
 */
export function backfillBounceCariTransactions(db: Database): {
  matched: number
  ambiguous: number
  unmatched: number
} {
  const checks = db
    .prepare(
      `SELECT id, check_no, cari_account_id, amount_kurus, updated_at FROM checks
       WHERE check_type = 'received' AND status = 'bounced' AND is_deleted = 0
         AND cari_account_id IS NOT NULL AND bounce_cari_transaction_id IS NULL`,
    )
    .all() as BouncedCheck[]
  const counts = { matched: 0, ambiguous: 0, unmatched: 0 }
  if (checks.length === 0) return counts

  const candidatesOf = candidateFinder(db)
  const candidates = new Map(checks.map(check => [check.id, candidatesOf(check)]))
  const claims = new Map<number, number>()
  for (const debt of [...candidates.values()].flat()) claims.set(debt, (claims.get(debt) ?? 0) + 1)

  const link = db.prepare('UPDATE checks SET bounce_cari_transaction_id = ? WHERE id = ?')
  for (const [check, [debt, ...others]] of candidates) {
    if (debt === undefined) {
      counts.unmatched++
    } else if (others.length > 0 || claims.get(debt) !== 1) {
      counts.ambiguous++
    } else {
      link.run(debt, check)
      counts.matched++
    }
  }
  if (counts.ambiguous > 0) {
    console.warn(
      `[migrations] v22: ${counts.ambiguous} eski karşılıksız çek borcu belirsiz olduğundan çeke bağlanmadı.`,
    )
  }
  return counts
}

function candidateFinder(db: Database): (check: BouncedCheck) => number[] {
  const templates = translationsFor('errCore.desc_check_bounced')
  const debts = db
    .prepare(
      `SELECT id FROM cari_transactions AS debt
       WHERE cari_account_id = ? AND transaction_type = 'debt' AND is_deleted = 0 AND is_cancelled = 0
         AND amount_kurus = ? AND transaction_date = ? AND description IN (${templates.map(() => '?').join(', ')})
         AND NOT EXISTS (SELECT 1 FROM checks WHERE bounce_cari_transaction_id = debt.id)`,
    )
    .pluck()
  return check => {
    // The cheque bounced on the day of its last change, unless it was edited later.
    const changedAt = new Date(check.updated_at)
    if (Number.isNaN(changedAt.getTime())) return []
    const label = check.check_no || `#${check.id}`
    const descriptions = templates.map(template => template.replace('{{label}}', () => label))
    return debts.all(check.cari_account_id, check.amount_kurus, todayLocal(changedAt), ...descriptions) as number[]
  }
}
