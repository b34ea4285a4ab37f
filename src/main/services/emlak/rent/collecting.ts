import type { Property, RentPaymentOptions, RentPaymentResult } from '../../../../shared/api/emlak'
import { isPositiveAmount } from '../../../../shared/api/rules'
import { inTransaction } from '../../../database/db'
import { type TextKey, t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { getCashTransactionById } from '../../kasa/cashService'
import { linkIncomesToAccount, writeIncome } from '../../recordMoney/incomes'
import { assertWithinRemaining, checkPaymentType } from '../../recordMoney/paymentChecks'
import { requireProperty } from '../propertyRows'
import { isOwedByAnother } from './monthOwner'
import { listRentReceiptIds, type RentMonth, rentStatusFor } from './monthStatus'
import { monthOf } from './months'
import { ensureRentPeriod } from './periodRows'

const MONTH = /^\d{4}-(0[1-9]|1[0-2])$/

/** What a collection for a month would stand on, and what speaks against it. */
interface RentTerms {
  totalKurus: number
  /** The asked total is above the present rent, and is not the month's own from before a cut. */
  exceedsAgreedRent: boolean
}

/** The date and the cash account are the caller's to check. */
export function recordRentPayment(propertyId: number, options: RentPaymentOptions = {}): RentPaymentResult {
  const property = requireProperty(propertyId)
  if (property.transaction_status !== 'kiralandi') throw new Error(t('errTravel.realEstate_not_rented'))
  if (!property.rent_amount_kurus) throw new Error(t('errTravel.realEstate_rent_not_defined'))
  const date = options.payment_date || todayLocal()
  const ym = options.rent_period || monthOf(date)
  if (!MONTH.test(ym)) throw new Error(t('errTravel.realEstate_invalid_period'))
  const askedKurus = givenAmount(options.amount_kurus, 'errTravel.realEstate_rent_amount_invalid')

  const month = rentStatusFor(property, ym)
  const { totalKurus, exceedsAgreedRent } = rentTerms(property, month, askedKurus)
  if (exceedsAgreedRent) throw new Error(t('errTravel.realEstate_rent_exceeds_agreed'))
  const paymentType = checkPaymentType(options.payment_type)
  const paidKurus = month.figures.paid_kurus
  const remainingKurus = totalKurus - paidKurus
  if (remainingKurus <= 0) throw new Error(t('errTravel.realEstate_rent_already_collected', { period: ym }))
  const amountKurus = givenAmount(options.pay_kurus, 'errTravel.payment_amount_invalid') ?? remainingKurus
  assertWithinRemaining({ amountKurus, remainingKurus })
  if (isOwedByAnother(property, month)) throw new Error(t('errTravel.realEstate_rent_cari_changed'))

  inTransaction(() => {
    ensureRentPeriod(property, month, { totalKurus, debtKurus: totalKurus })
    if (paidKurus > 0) creditEarlierReceipts(property, ym)
    writeIncome({
      amount_kurus: amountKurus,
      transaction_date: date,
      payment_type: paymentType,
      cash_account_id: options.cash_account_id,
      category: 'emlak_kira',
      description: receiptText(property),
      property_id: propertyId,
      rent_period: ym,
      cari_account_id: property.tenant_cari_account_id,
    })
  })
  return { success: true, paid_kurus: paidKurus + amountKurus, remaining_kurus: remainingKurus - amountKurus }
}

/** `askedKurus` is a total that the payer names for the month. Once something is paid, the month keeps its own. */
export function rentTerms(property: Property, month: RentMonth, askedKurus: number | null): RentTerms {
  const { period_total_kurus: ownKurus, paid_kurus: paidKurus } = month.figures
  return {
    totalKurus: paidKurus > 0 ? ownKurus : (askedKurus ?? ownKurus),
    exceedsAgreedRent:
      askedKurus !== null && askedKurus > property.rent_amount_kurus && askedKurus !== month.frozenKurus,
  }
}

function givenAmount(value: unknown, refusal: TextKey): number | null {
  if (value === undefined || value === null) return null
  if (!isPositiveAmount(Number(value))) throw new Error(t(refusal))
  return Number(value)
}

/** The account owes the whole month, so it must also get what the tenant paid before he had one. */
function creditEarlierReceipts(property: Property, ym: string): void {
  if (!property.tenant_cari_account_id) return
  const receipts = listRentReceiptIds(property.id, ym).map(id => getCashTransactionById(id)!)
  linkIncomesToAccount(receipts, property.tenant_cari_account_id)
}

function receiptText({ title, tenant_name: tenant }: Property): string {
  return tenant ? t('errTravel.desc_rent_tenant', { title, tenant }) : t('errTravel.desc_rent', { title })
}
