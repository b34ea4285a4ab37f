import { t } from '../i18n'
import { formatCurrency } from '../utils/money'

/** Money that moves with a record and isn't seen where the record is deleted. */
interface HiddenMoney {
  /** Cancelled in the cash book. */
  cashKurus?: number
  /** Owed until now. */
  debtKurus?: number
  /** What an account has paid and owes anew. */
  reopenedKurus?: number
}

/**
 * The `warning` of a question that deletes: which sums go out of the books with the records, and that it is for good.
 * `always` ends it also where no money goes.
 */
export function booksWarning({ cashKurus, debtKurus, reopenedKurus }: HiddenMoney, always = ''): string | undefined {
  const sums = [
    cashKurus && t('common.cash_cancelled_too', { amount: formatCurrency(cashKurus) }),
    debtKurus && t('common.debt_deleted_too', { amount: formatCurrency(debtKurus) }),
    reopenedKurus && t('common.debt_reopened', { amount: formatCurrency(reopenedKurus) }),
  ].filter(Boolean)
  const ending = always || (sums.length > 0 && t('common.for_good'))
  return [...sums, ending].filter(Boolean).join(' ') || undefined
}
