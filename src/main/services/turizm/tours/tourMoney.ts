import type { AgencyPaymentResult, PaymentInput, Tour } from '../../../../shared/api/turizm'
import { inTransaction, statement } from '../../../database/db'
import { updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { amountKurus } from '../../../utils/fields'
import { writeIncome } from '../../recordMoney/incomes'
import { findLiveDebt, keepDebt } from '../../recordMoney/keepDebt'
import { assertWithinRemaining, checkPayment } from '../../recordMoney/paymentChecks'
import { countParticipants } from '../money/paid'
import { AGENCY_CATEGORY, TOUR_CATEGORY } from '../money/serviceRefs'
import { type IncomeOwner, syncAutoIncome } from '../money/turizmAutoCash'
import { getAgencyFinance, getTourById, requireTour } from './tourLists'

/**
 * A tour's seats reach the books in one of three ways: as one automatic income, as its participants' own debts and
 * payments, or as the net amount that its agency owes.
 */

/** Has the ledgers follow the tour as it is stored. */
export function syncTourMoney(id: number): void {
  const tour = requireTour(id)
  const grossKurus = amountKurus(tour.price_per_person_kurus * tour.sold_pax)
  syncAutoIncome(incomeOwner(id), {
    amountKurus: tour.agency_cari_account_id ? 0 : grossKurus,
    description: t('errTravel.desc_tour', { name: tour.name }),
    cariId: null,
    paidDate: null,
  })
  syncTourAgency(tour)
}

/** After a participant has come or gone. */
export function syncTourParticipants(id: number): void {
  const tour = getTourById(id)
  if (!tour) return
  const seats = seatsWith(tour, countParticipants('tour_id', id))
  if (seats.sold_pax !== tour.sold_pax || seats.manual_sold_pax !== tour.manual_sold_pax) updateRow('tours', id, seats)
  syncTourMoney(id)
}

export function recordAgencyPayment(id: number, data: PaymentInput): AgencyPaymentResult {
  return inTransaction(() => {
    const tour = requireTour(id)
    if (!tour.agency_cari_account_id) throw new Error(t('errTravel.tour_agency_not_set'))
    const payment = checkPayment(data)
    assertWithinRemaining({ amountKurus: payment.amount_kurus, remainingKurus: getAgencyFinance(tour).remainingKurus })
    const cash = writeIncome({
      ...payment,
      tour_id: id,
      category: AGENCY_CATEGORY,
      description: data.description || t('errTravel.desc_tour_agency_payment', { name: tour.name }),
      cari_account_id: tour.agency_cari_account_id,
    })
    const { paidKurus, remainingKurus } = getAgencyFinance(tour)
    return { cash, paid_kurus: paidKurus, remaining_kurus: remainingKurus }
  })
}

export function incomeOwner(id: number): IncomeOwner {
  return { column: 'tour_id', id, autoCategory: TOUR_CATEGORY }
}

function syncTourAgency(tour: Tour): void {
  const agencyId = tour.agency_cari_account_id
  const { netKurus, paidKurus } = getAgencyFinance(tour)
  if (paidKurus > 0) {
    const debtorId = findLiveDebt(tour.related_cari_transaction_id)?.cari_account_id ?? agencyId
    if (!agencyId || debtorId !== agencyId) throw new Error(t('errTravel.tour_agency_change_blocked'))
    if (paidKurus > netKurus) throw new Error(t('errTravel.tour_agency_net_below_paid'))
  }
  const debtId = keepDebt(tour.related_cari_transaction_id, {
    cariId: agencyId,
    amountKurus: netKurus,
    description: t('errTravel.desc_tour_agency_debt', { name: tour.name }),
    date: tour.start_date || todayLocal(),
    dueDate: tour.end_date || tour.start_date || null,
  })
  if (debtId === tour.related_cari_transaction_id) return
  statement('UPDATE tours SET related_cari_transaction_id = ? WHERE id = ?').run(debtId, tour.id)
}

/** The first participant parks the typed count and the last one brings it back. An agency's count is its own. */
function seatsWith(tour: Tour, participantCount: number): Pick<Tour, 'sold_pax' | 'manual_sold_pax'> {
  // Older releases parked a 0 on every tour with participants; bringing it back would wipe out the agency's debt.
  if (tour.agency_cari_account_id) return { sold_pax: tour.manual_sold_pax || tour.sold_pax, manual_sold_pax: null }
  if (participantCount > 0)
    return { sold_pax: participantCount, manual_sold_pax: tour.manual_sold_pax ?? tour.sold_pax }
  return { sold_pax: tour.manual_sold_pax ?? 0, manual_sold_pax: null }
}
