import { api } from '../../api'
import { t } from '../../i18n'
import { AirlineTicketFields } from '../../kasa/KasaFormFields'
import { type TicketValues, ticketOf } from '../../kasa/kasaFormState'
import { SelectField } from '../../kit/fields'
import { CASH_CATEGORIES_TOURISM, optionList, TOURISM_MOVEMENT_CATEGORIES } from '../../utils/labels'
import type { People } from '../records/useRecordDetail'
import type { CashEntryKind } from './CashEntryForm'

type RecordLink = People['parent']

export function linkedMovement({ column, id }: RecordLink): CashEntryKind {
  return {
    title: 'turizm.hareket_form_title',
    own: {},
    categories: () => CASH_CATEGORIES_TOURISM,
    offersCheque: true,
    save: entry => api.kasa.create({ ...entry, [column]: id }),
  }
}

/** What the hotel, the rental company or the insurer pays the office. */
export function commissionIncome({ column, id }: RecordLink): CashEntryKind {
  return {
    title: 'turizm.komisyon_form_title',
    own: {},
    type: 'income',
    offersCheque: true,
    asksBeforeLeaving: false,
    save: entry => api.kasa.create({ ...entry, category: 'commission', [column]: id }),
  }
}

export function tourExpense(tourId: number): CashEntryKind {
  return {
    title: 'turizm.tur_gider_form_title',
    hint: 'turizm.tur_gider_hint',
    own: {},
    type: 'expense',
    categories: () => TOURISM_MOVEMENT_CATEGORIES,
    save: entry => api.kasa.create({ ...entry, tour_id: tourId }),
  }
}

const AGENCY_EXPENSE_CATEGORIES = { commission: 'commission', service: 'expense', advance: 'other' }
type Reason = keyof typeof AGENCY_EXPENSE_CATEGORIES
const AGENCY_EXPENSE_REASONS = optionList(
  (Object.keys(AGENCY_EXPENSE_CATEGORIES) as Reason[]).map(reason => [reason, `turizm.acenta_gider_reason_${reason}`]),
)

export function agencyExpense(agencyId: number): CashEntryKind<{ reason: Reason }> {
  return {
    title: 'turizm.acenta_gider_form_title',
    hint: 'turizm.acenta_gider_hint',
    own: { reason: 'commission' },
    type: 'expense',
    categories: ({ reason }) => (reason === 'commission' ? undefined : TOURISM_MOVEMENT_CATEGORIES),
    firstFields: ({ field, values }) => (
      <>
        <p className="msg info">{t(`turizm.acenta_gider_reason_hint_${values.reason}`)}</p>
        <SelectField
          {...field('reason')}
          label={t('turizm.acenta_gider_reason')}
          options={AGENCY_EXPENSE_REASONS}
          required
        />
      </>
    ),
    save: (entry, { reason }) =>
      api.kasa.createLinked({
        ...entry,
        cari_account_id: agencyId,
        description: entry.description ?? t(`turizm.acenta_gider_reason_${reason}`),
        category: (reason !== 'commission' && entry.category) || AGENCY_EXPENSE_CATEGORIES[reason],
        // What the agency has earned is owed and paid at once; only an advance moves its balance.
        accrue_payable: reason !== 'advance',
      }),
  }
}

export function airlineEntry(provider: string): CashEntryKind<TicketValues> {
  return {
    title: 'turizm.havayolu_hareket_form_title',
    own: { provider, provider_custom: '', ticket_no: '', passenger_name: '' },
    lastFields: ({ field }) => <AirlineTicketFields field={field} />,
    save: (entry, values) => api.kasa.create({ ...entry, category: 'airline_revenue', ...ticketOf(values) }),
  }
}
