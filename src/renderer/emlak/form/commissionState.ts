import type { DealStatus, PropertyFields } from '../../../shared/api/emlak'
import type { CashPaymentType } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import { nonNegativeAmountError, requiredError } from '../../kit/checks'
import type { FieldErrors } from '../../kit/useForm'
import { formatCurrency, formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { parseRate } from '../../utils/parseNumber'

/** Everywhere here, `collectedKurus` is what the payer had paid before this form opened; see `commissionPayer`. */

export interface CommissionValues {
  /** Only a way to the amount; it is not stored. */
  commission_rate: string
  commission_str: string
  commission_cari_account_id: string
  /** How something is collected with the save; empty for nothing. */
  commission_collect: CashPaymentType | ''
  /** Null until the user types in it; see `collectedNowText`. */
  commission_paid_str: string | null
  cash_account_id: string
  date: string
}

export const EMPTY_COMMISSION: CommissionValues = {
  commission_rate: '',
  commission_str: '',
  commission_cari_account_id: '',
  commission_collect: '',
  commission_paid_str: null,
  cash_account_id: '',
  date: '',
}

type RateBase = Record<'commission_rate' | 'sale_price_str' | 'price_kurus_str', string> & {
  transaction_status: DealStatus
}

/** Of the agreed sale price, else the listed one. Taken in integers: as fractions, 2.3 % of 1,005.00 falls short. */
export function commissionFromRate(values: RateBase): string | null {
  const rate = values.commission_rate.trim()
  const baseKurus = [values.sale_price_str, values.price_kurus_str]
    .map(parseAmountToKurusOrZero)
    .find(kurus => kurus > 0)
  if (values.transaction_status !== 'satildi' || !rate || parseRate(rate) === null || !baseKurus) return null
  const [whole, decimals = ''] = rate.split(/[.,]/)
  const divisor = 100n * 10n ** BigInt(decimals.length)
  return formatKurus(Number((BigInt(baseKurus) * BigInt(whole + decimals) + divisor / 2n) / divisor))
}

export function remainingCommission(values: CommissionValues, collectedKurus: number): number {
  return Math.max(0, parseAmountToKurusOrZero(values.commission_str) - collectedKurus)
}

/** "Collected now": all that remains until the user types something else, and null while the field is hidden. */
export function collectedNowText(values: CommissionValues, collectedKurus: number): string | null {
  const remainingKurus = remainingCommission(values, collectedKurus)
  if (!values.commission_collect || remainingKurus === 0) return null
  return values.commission_paid_str ?? formatKurus(remainingKurus)
}

export function checkCommission(values: CommissionValues, collectedKurus: number): FieldErrors<CommissionValues> {
  const isBelowCollected = parseAmountToKurusOrZero(values.commission_str) < collectedKurus
  const now = collectedNowText(values, collectedKurus) ?? ''
  const nowKurus = parseAmountToKurusOrZero(now)
  const exceeds = nowKurus > remainingCommission(values, collectedKurus)
  return {
    commission_str:
      nonNegativeAmountError(values.commission_str) ??
      (isBelowCollected ? t('emlak.commission_below_paid', { paid: formatCurrency(collectedKurus) }) : undefined),
    commission_paid_str: exceeds ? t('emlak.commission_paid_exceeds') : nonNegativeAmountError(now),
    date: nowKurus > 0 && !exceeds ? requiredError(values.date, t('turizm.katilimci_date_required')) : undefined,
  }
}

export function commissionFields(values: CommissionValues, collectedKurus: number): PropertyFields {
  const nowKurus = parseAmountToKurusOrZero(collectedNowText(values, collectedKurus) ?? '')
  return {
    commission_kurus: parseAmountToKurusOrZero(values.commission_str),
    commission_cari_account_id: Number(values.commission_cari_account_id) || null,
    ...(nowKurus > 0 && {
      commission_payment: {
        paid_kurus: nowKurus,
        payment_type: values.commission_collect,
        cash_account_id: Number(values.cash_account_id) || null,
        payment_date: values.date,
      },
    }),
  }
}
