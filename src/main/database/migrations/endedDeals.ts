import type { Database } from 'better-sqlite3'

/**
 * In earlier releases the account that had paid a commission stayed its payer for good, and was charged for the next
 * tenant. This ends those deals where the next one has begun: the former payer owes what he did when his tenant left, also
 * if a raised debt has taken the place of that one since.
 */
export function endDealsOfFormerTenants(db: Database): void {
  db.exec(`
    INSERT INTO real_estate_rent_periods (property_id, rent_period, period_total_kurus, cari_transaction_id, created_at)
    SELECT id, 'komisyon ' || (SELECT COALESCE(MAX(id), 0) FROM cash_transactions) || '/0',
      IIF(owed_on < left_on, commission_kurus, COALESCE(replaced_kurus, paid_kurus)), debt_id, left_at
    FROM (
      SELECT property.id, commission_kurus, debt.id AS debt_id, date(debt.created_at, 'localtime') AS owed_on,
        left_at, date(left_at, 'localtime') AS left_on,
        (SELECT amount_kurus FROM cari_transactions
          WHERE cari_account_id = debt.cari_account_id AND transaction_type = 'debt' AND description = debt.description
            AND created_at < left_at AND cancelled_at >= left_at
          ORDER BY id DESC LIMIT 1) AS replaced_kurus,
        (SELECT date(MAX(created_at), 'localtime') ${RECEIPTS}) AS paid_on,
        (SELECT SUM(amount_kurus) ${RECEIPTS}) AS paid_kurus
      FROM real_estate_properties AS property
      JOIN (SELECT property_id, MAX(created_at) AS left_at FROM property_tenant_history GROUP BY property_id) AS past
        ON past.property_id = property.id
      LEFT JOIN cari_transactions AS debt ON debt.id = commission_cari_transaction_id AND debt.is_cancelled = 0
      WHERE property.is_deleted = 0 AND transaction_status IN ('kiralandi', 'satildi') AND NOT EXISTS (
        SELECT 1 FROM real_estate_rent_periods WHERE property_id = property.id AND rent_period LIKE 'komisyon %'))
    WHERE owed_on < left_on OR paid_on < left_on`)
}

const RECEIPTS = `
  FROM cash_transactions
  WHERE property_id = property.id AND category = 'emlak_komisyon' AND is_cancelled = 0 AND is_deleted = 0`
