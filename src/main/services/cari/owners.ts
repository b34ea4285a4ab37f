import { statement } from '../../database/db'
import { hasRow } from '../../database/rows'
import { t } from '../../i18n'
import { type DocumentKind, documentNoSql, PURCHASE, SALE } from '../trade/kinds'
import { getCariBalance, LIVE } from './balances'

/** Why an account can't be deleted, or null. */
export function findCariDeleteBlocker(cariAccountId: number): string | null {
  const has = (rows: string) => hasRow(rows, cariAccountId)
  if (getCariBalance(cariAccountId).type !== 'none') return t('errCore.cari_blocker_balance')
  if (has(`cari_transactions WHERE cari_account_id = ? AND ${LIVE} AND transaction_type <> 'opening'`)) {
    return t('errCore.cari_blocker_transactions')
  }
  if (has(`sales WHERE cari_account_id = ? AND ${LIVE}`)) return t('errCore.cari_blocker_sales')
  if (has(`purchases WHERE cari_account_id = ? AND ${LIVE}`)) return t('errCore.cari_blocker_purchases')
  if (has(`checks WHERE cari_account_id = ? AND is_deleted = 0 AND status = 'pending'`)) {
    return t('errCore.cari_blocker_check')
  }
  return null
}

/** Names the live record that a movement belongs to, or null for one that stands on its own. */
export function findCariTransactionSource(transactionId: number): string | null {
  const sale = findDocument(SALE, transactionId)
  if (sale) return t('errCore.cari_source_sale', { no: sale })
  const purchase = findDocument(PURCHASE, transactionId)
  if (purchase) return t('errCore.cari_source_purchase', { no: purchase })

  const owns = (sql: string) => statement(sql).get({ transactionId }) !== undefined
  if (owns(CASH_ROW)) return t('errCore.cari_source_cash')
  if (owns(CHECK)) return t('errCore.cari_source_check')
  if (owns(PARTICIPANT)) return t('errCore.cari_source_travel_participant')
  if (owns(RENT_MONTH) || owns(COMMISSION)) return t('errCore.cari_source_emlak')
  if (owns(TRAVEL_RECORD)) return t('errCore.cari_source_turizm')
  return null
}

/** The cash row written with a collection or payment, or the expense that an agency's credit was written with. */
const CASH_ROW = `
  SELECT 1 FROM cash_transactions WHERE related_cari_transaction_id = @transactionId AND ${LIVE}
  UNION ALL
  SELECT 1 FROM cash_transactions
  WHERE id = (SELECT related_cash_transaction_id FROM cari_transactions WHERE id = @transactionId) AND ${LIVE}`

const CHECK = `
  SELECT 1 FROM checks
  WHERE is_deleted = 0 AND (
    (cari_transaction_id = @transactionId AND status <> 'cancelled') OR bounce_cari_transaction_id = @transactionId
  )`

const PARTICIPANT =
  'SELECT 1 FROM travel_participants WHERE debt_cari_transaction_id = @transactionId AND is_deleted = 0'

/** A rent debt can be dropped by hand as long as nothing is collected for the month. */
const RENT_MONTH = `
  SELECT 1 FROM real_estate_rent_periods AS month
  JOIN cash_transactions AS receipt ON receipt.property_id = month.property_id
  WHERE month.cari_transaction_id = @transactionId
    AND receipt.category = 'emlak_kira' AND receipt.is_cancelled = 0 AND receipt.is_deleted = 0
    AND COALESCE(NULLIF(receipt.rent_period, ''), substr(receipt.transaction_date, 1, 7)) = month.rent_period`

/**
 * Also that of an ended deal, if without it its payer had paid more for the property than he was charged. Who was charged
 * by mistake is freed by hand.
 */
const COMMISSION = `
  SELECT 1 FROM real_estate_properties WHERE commission_cari_transaction_id = @transactionId AND is_deleted = 0
  UNION ALL
  SELECT 1 FROM real_estate_rent_periods AS deal JOIN cari_transactions AS debt ON debt.id = deal.cari_transaction_id
  WHERE debt.id = @transactionId AND deal.rent_period LIKE 'komisyon %' AND (
    SELECT TOTAL(amount_kurus) FROM cash_transactions
    WHERE property_id = deal.property_id AND category = 'emlak_komisyon' AND is_cancelled = 0 AND is_deleted = 0
      AND related_cari_account_id = debt.cari_account_id
  ) > (
    SELECT TOTAL(amount_kurus) FROM cari_transactions
    WHERE id <> debt.id AND cari_account_id = debt.cari_account_id AND is_cancelled = 0 AND id IN (
      SELECT cari_transaction_id FROM real_estate_rent_periods
      WHERE property_id = deal.property_id AND rent_period LIKE 'komisyon %'
      UNION SELECT commission_cari_transaction_id FROM real_estate_properties WHERE id = deal.property_id)
  )`

const TRAVEL_RECORD = ['tours', 'hotel_reservations', 'vehicle_rentals', 'travel_insurances', 'visa_applications']
  .map(table => `SELECT 1 FROM ${table} WHERE related_cari_transaction_id = @transactionId AND is_deleted = 0`)
  .join(' UNION ALL ')

function findDocument(kind: DocumentKind, transactionId: number): string | undefined {
  return statement<{ no: string }>(`
    SELECT ${documentNoSql(kind)} AS no FROM ${kind.table}
    WHERE related_cari_transaction_id = ? AND ${LIVE}`).get(transactionId)?.no
}
