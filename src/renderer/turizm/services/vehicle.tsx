import type { VehicleRental } from '../../../shared/api/turizm'
import { rentalDays } from '../../../shared/travelAmounts'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { nonNegativeAmountError, requiredError } from '../../kit/checks'
import { DateField, MoneyField, TextField } from '../../kit/fields'
import { shortlyBefore, TRIP_DAYS_AHEAD } from '../../utils/dates'
import { formatCurrency, getCurrencySymbol, parseAmountToKurusOrZero } from '../../utils/money'
import { columnsOf, over } from '../columns'
import { optionalFact } from '../figures'
import { PreviewField } from '../records/PreviewField'
import { amountText, DepositFields, depositOf, paymentBadge, paymentColumn, periodText } from './commonParts'
import type { ServiceDescription, ServiceFieldsProps } from './description'

type VehicleValues = ReturnType<typeof vehicleValues>

const { text, date, money } = columnsOf<VehicleRental>()

export const VEHICLE: ServiceDescription<'vehicle', VehicleValues> = {
  kind: 'vehicle',
  prefix: 'arac',
  requests: api.turizm.vehicle,
  linkColumn: 'vehicle_rental_id',
  nameOf: rental => rental.vehicle_desc,
  priceOf: rental => rental.total_kurus,
  columns: [
    over(text('vehicle_desc', 'turizm.arac_col_vehicle', 'grow'), text('plate', 'turizm.arac_col_plate')),
    over(text('rental_company', 'turizm.arac_col_company', 'grow'), text('cari_name', 'common.cari', 'grow')),
    over(date('start_date', 'turizm.arac_col_start'), date('end_date', 'turizm.arac_col_end')),
    { key: 'days', header: 'turizm.arac_col_duration', cell: daysText },
    over(money('total_kurus', 'common.total', 'amount'), paymentColumn('turizm.arac_col_payment')),
  ],

  valuesOf: vehicleValues,
  Fields: VehicleFields,
  check: values => {
    const hasDates = values.start_date && values.end_date
    return {
      vehicle_desc: requiredError(values.vehicle_desc, t('turizm.arac_vehicle_required')),
      start_date: hasDates ? undefined : t('turizm.arac_dates_required'),
      end_date: hasDates && !chargedDays(values) ? t('turizm.arac_date_order') : undefined,
      daily_rate: nonNegativeAmountError(values.daily_rate),
      deposit: nonNegativeAmountError(values.deposit),
    }
  },
  toPayload: values => ({
    vehicle_desc: values.vehicle_desc.trim(),
    plate: values.plate.trim() || null,
    rental_company: values.rental_company.trim() || null,
    start_date: values.start_date,
    end_date: values.end_date,
    daily_rate_kurus: parseAmountToKurusOrZero(values.daily_rate),
    ...depositOf(values),
  }),

  facts: rental => [
    ...optionalFact('turizm.arac_detail_plate', rental.plate),
    ...optionalFact('turizm.arac_detail_company', rental.rental_company),
    [
      t('turizm.arac_detail_date_range'),
      `${periodText(rental.start_date, rental.end_date)} (${daysText(rental)})`,
      'double',
    ],
    [t('turizm.arac_detail_daily_price'), formatCurrency(rental.daily_rate_kurus)],
    [t('turizm.arac_detail_total'), formatCurrency(rental.total_kurus)],
    [t('turizm.arac_detail_payment'), paymentBadge(rental)],
  ],
  peopleHint: 'turizm.katilimci_vehicle_hint',
  hasCommission: true,
  collectsToChosenAccount: false,
}

function vehicleValues(stored?: VehicleRental) {
  return {
    vehicle_desc: stored?.vehicle_desc ?? '',
    plate: stored?.plate ?? '',
    rental_company: stored?.rental_company ?? '',
    start_date: stored?.start_date ?? '',
    end_date: stored?.end_date ?? '',
    daily_rate: amountText(stored?.daily_rate_kurus),
    deposit: '',
  }
}

function VehicleFields({ form, stored }: ServiceFieldsProps<'vehicle', VehicleValues>) {
  const { field, values } = form
  const t = useT()
  const days = chargedDays(values)
  const totalKurus = parseAmountToKurusOrZero(values.daily_rate) * days
  return (
    <>
      <TextField
        {...field('vehicle_desc')}
        label={t('turizm.arac_field_vehicle')}
        placeholder={t('turizm.arac_field_vehicle_placeholder')}
        required
      />
      <TextField
        {...field('plate')}
        label={t('turizm.arac_field_plate')}
        placeholder={t('turizm.arac_field_plate_placeholder')}
      />
      <TextField
        {...field('rental_company')}
        label={t('turizm.arac_field_company')}
        placeholder={t('turizm.arac_field_company_placeholder')}
      />
      <DateField {...field('start_date')} ahead={TRIP_DAYS_AHEAD} label={t('common.start_date')} required />
      <DateField
        {...field('end_date')}
        since={shortlyBefore(values.start_date)}
        label={t('common.end_date')}
        required
      />
      <PreviewField
        label={t('turizm.arac_field_duration')}
        value={days > 0 && t('turizm.arac_field_duration_value', { count: days })}
      />
      <MoneyField
        {...field('daily_rate')}
        label={t('turizm.arac_field_daily_price', { symbol: getCurrencySymbol() })}
      />
      <PreviewField label={t('turizm.arac_field_total')} value={totalKurus > 0 && formatCurrency(totalKurus)} isTotal />
      <DepositFields prefix="arac" form={form} stored={stored} />
    </>
  )
}

/** 0 while the two dates make no rental. */
function chargedDays({ start_date, end_date }: Record<'start_date' | 'end_date', string>): number {
  return start_date && end_date >= start_date ? rentalDays(start_date, end_date) : 0
}

function daysText(rental: VehicleRental): string {
  const count = chargedDays(rental)
  return count > 0 ? t('turizm.arac_days', { count }) : '-'
}
