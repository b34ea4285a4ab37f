import { statement } from '../../database/db'
import { IS_ASKED } from '../../database/lists'
import { t } from '../../i18n'
import { type DocumentKind, documentNoSql, PURCHASE, SALE } from '../trade/kinds'

/**
 * Which other records stand on a cash row. Every look-up takes all rows of an action at once: one query per table,
 * also when a thousand rows are cancelled together.
 */

/** The table numbers of the open tabs whose deposits the rows are. */
export function findTabPaymentSources(rowIds: readonly number[]): Map<number, string> {
  const deposits = statement<{ rowId: number; tableNo: string }>(`
    SELECT deposit.cash_transaction_id AS rowId, tab.table_no AS tableNo
    FROM open_tab_payments deposit JOIN open_tabs tab ON tab.id = deposit.open_tab_id
    WHERE deposit.is_cancelled = 0 AND deposit.cash_transaction_id ${IS_ASKED}`).all(JSON.stringify(rowIds))
  return new Map(deposits.map(({ rowId, tableNo }) => [rowId, tableNo]))
}

/** The sales and purchases whose money the rows are, named as they stand in a message. */
export function findCashTransactionSources(rowIds: readonly number[]): Map<number, string> {
  const asked = JSON.stringify(rowIds)
  const sales = statement<Document>(documentsSql(SALE)).all(asked)
  const purchases = statement<Document>(documentsSql(PURCHASE)).all(asked)
  return new Map([
    ...purchases.map(({ rowId, no }) => [rowId, t('errCore.kasa_source_purchase', { no })] as const),
    ...sales.map(({ rowId, no }) => [rowId, t('errCore.kasa_source_sale', { no })] as const),
  ])
}

/** The rows that cleared cheques wrote. */
export function findCheckSources(rowIds: readonly number[]): Set<number> {
  const checks = statement<{ rowId: number }>(`
    SELECT cash_transaction_id AS rowId FROM checks
    WHERE is_deleted = 0 AND cash_transaction_id ${IS_ASKED}`).all(JSON.stringify(rowIds))
  return new Set(checks.map(({ rowId }) => rowId))
}

/** The agency credits that were written together with the rows. */
export function listActiveAccrualCariTransactionIds(rowIds: readonly number[]): number[] {
  const accruals = statement<{ id: number }>(`
    SELECT id FROM cari_transactions
    WHERE transaction_type = 'credit' AND is_cancelled = 0 AND is_deleted = 0
      AND related_cash_transaction_id ${IS_ASKED}`).all(JSON.stringify(rowIds))
  return accruals.map(({ id }) => id)
}

interface Document {
  rowId: number
  no: string
}

function documentsSql(kind: DocumentKind): string {
  return `
    SELECT related_cash_transaction_id AS rowId, ${documentNoSql(kind)} AS no
    FROM ${kind.table} WHERE is_deleted = 0 AND is_cancelled = 0 AND related_cash_transaction_id ${IS_ASKED}`
}
