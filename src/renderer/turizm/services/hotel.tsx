import type { HotelReservation } from '../../../shared/api/turizm'
import { calcNights } from '../../../shared/travelAmounts'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { nonNegativeAmountError, requiredError, wholeNumberError } from '../../kit/checks'
import { DateField, MoneyField, TextField, WholeNumberField } from '../../kit/fields'
import { shortlyBefore, TRIP_DAYS_AHEAD } from '../../utils/dates'
import { formatCurrency, getCurrencySymbol, parseAmountToKurusOrZero } from '../../utils/money'
import { parseWholeNumber } from '../../utils/parseNumber'
import { columnsOf, over } from '../columns'
import { PreviewField } from '../records/PreviewField'
import { amountText, DepositFields, depositOf, paymentBadge, paymentColumn, periodText } from './commonParts'
import type { ServiceDescription, ServiceFieldsProps } from './description'

type HotelValues = ReturnType<typeof hotelValues>

const { text, date, money } = columnsOf<HotelReservation>()

export const HOTEL: ServiceDescription<'hotel', HotelValues> = {
  kind: 'hotel',
  prefix: 'otel',
  requests: api.turizm.hotel,
  linkColumn: 'hotel_reservation_id',
  nameOf: stay => stay.hotel_name,
  priceOf: stay => stay.total_kurus,
  columns: [
    over(text('hotel_name', 'turizm.otel_col_hotel', 'grow'), text('room_type', 'turizm.otel_col_room_type', 'grow')),
    over(date('check_in_date', 'turizm.otel_col_checkin'), date('check_out_date', 'turizm.otel_col_checkout')),
    over(
      { key: 'nights', header: 'turizm.otel_col_nights', cell: nightsText },
      { key: 'rooms', header: 'turizm.otel_col_room_pax', cell: roomsText },
    ),
    over(money('total_kurus', 'common.total', 'amount'), paymentColumn('turizm.otel_col_payment')),
    text('cari_name', 'common.cari', 'grow'),
  ],

  valuesOf: hotelValues,
  Fields: HotelFields,
  check: values => {
    const hasDates = values.check_in_date && values.check_out_date
    return {
      hotel_name: requiredError(values.hotel_name, t('turizm.otel_name_required')),
      check_in_date: hasDates ? undefined : t('turizm.otel_dates_required'),
      check_out_date: hasDates && !hotelNights(values) ? t('turizm.otel_date_order') : undefined,
      pax: wholeNumberError(values.pax, { min: 1 }),
      room_count: wholeNumberError(values.room_count, { min: 1 }),
      price_per_night: nonNegativeAmountError(values.price_per_night),
      deposit: nonNegativeAmountError(values.deposit),
    }
  },
  toPayload: values => ({
    hotel_name: values.hotel_name.trim(),
    room_type: values.room_type.trim() || null,
    check_in_date: values.check_in_date,
    check_out_date: values.check_out_date,
    pax: countOf(values.pax),
    room_count: countOf(values.room_count),
    price_per_night_kurus: parseAmountToKurusOrZero(values.price_per_night),
    ...depositOf(values),
  }),

  facts: stay => [
    [t('turizm.otel_detail_room_type'), stay.room_type],
    [
      t('turizm.otel_detail_checkin_checkout'),
      `${periodText(stay.check_in_date, stay.check_out_date)} (${nightsText(stay)})`,
      'double',
    ],
    [t('turizm.otel_detail_room_pax'), roomsText(stay)],
    [t('turizm.otel_detail_night_price'), formatCurrency(stay.price_per_night_kurus)],
    [t('turizm.otel_detail_total'), formatCurrency(stay.total_kurus)],
    [t('turizm.otel_detail_payment'), paymentBadge(stay)],
  ],
  peopleNotice: 'turizm.katilimci_owner_notice_hotel',
  hasCommission: true,
  collectsToChosenAccount: false,
}

function hotelValues(stored?: HotelReservation) {
  return {
    hotel_name: stored?.hotel_name ?? '',
    room_type: stored?.room_type ?? '',
    check_in_date: stored?.check_in_date ?? '',
    check_out_date: stored?.check_out_date ?? '',
    pax: String(stored?.pax || 1),
    room_count: String(stored?.room_count || 1),
    price_per_night: amountText(stored?.price_per_night_kurus),
    deposit: '',
  }
}

function HotelFields({ form, stored }: ServiceFieldsProps<'hotel', HotelValues>) {
  const { field, values } = form
  const t = useT()
  const nights = hotelNights(values)
  const totalKurus = parseAmountToKurusOrZero(values.price_per_night) * countOf(values.room_count) * nights
  const hasGuests = Boolean(stored?.participant_count)
  return (
    <>
      <TextField
        {...field('hotel_name')}
        label={t('turizm.otel_field_name')}
        placeholder={t('turizm.otel_field_name_placeholder')}
        required
      />
      <TextField
        {...field('room_type')}
        label={t('turizm.otel_field_room_type')}
        placeholder={t('turizm.otel_field_room_type_placeholder')}
      />
      <DateField {...field('check_in_date')} ahead={TRIP_DAYS_AHEAD} label={t('turizm.otel_field_checkin')} required />
      <DateField
        {...field('check_out_date')}
        since={shortlyBefore(values.check_in_date)}
        label={t('turizm.otel_field_checkout')}
        required
      />
      <PreviewField
        label={t('turizm.otel_field_nights')}
        value={nights > 0 && t('turizm.otel_field_nights_value', { count: nights })}
      />
      <WholeNumberField
        {...field('pax')}
        label={t('turizm.otel_field_pax')}
        readOnly={hasGuests}
        hint={hasGuests ? t('turizm.katilimci_pax_locked_hint') : undefined}
      />
      <WholeNumberField {...field('room_count')} label={t('turizm.otel_field_rooms')} />
      <MoneyField {...field('price_per_night')} label={t('turizm.otel_field_price', { symbol: getCurrencySymbol() })} />
      <PreviewField label={t('turizm.otel_field_total')} value={totalKurus > 0 && formatCurrency(totalKurus)} isTotal />
      <DepositFields prefix="otel" form={form} stored={stored} />
    </>
  )
}

/** 0 while the two dates make no stay. */
function hotelNights({ check_in_date, check_out_date }: Record<'check_in_date' | 'check_out_date', string>): number {
  return check_in_date && check_out_date > check_in_date ? calcNights(check_in_date, check_out_date) : 0
}

function nightsText(stay: HotelReservation): string {
  const count = hotelNights(stay)
  return count > 0 ? t('turizm.otel_nights', { count }) : '-'
}

function roomsText({ room_count, pax }: HotelReservation): string {
  return t('turizm.otel_room_pax', { count: room_count, pax })
}

function countOf(text: string): number {
  return parseWholeNumber(text) || 1
}
