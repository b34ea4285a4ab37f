import type { Tour, TourType } from '../../../shared/api/turizm'
import { api } from '../../api'
import { useT } from '../../i18n'
import { CariField } from '../../kit/CariField'
import { Form } from '../../kit/Form'
import { DateField, MoneyField, RateField, SelectField, TextField, WholeNumberField } from '../../kit/fields'
import { Loading } from '../../kit/Loading'
import { useForm } from '../../kit/useForm'
import { useRecord } from '../../kit/useRecord'
import { shortlyBefore, TRIP_DAYS_AHEAD } from '../../utils/dates'
import { formatKurus, getCurrencySymbol } from '../../utils/money'
import { PreviewField } from '../records/PreviewField'
import { TOUR_TYPE_OPTIONS } from './tourColumns'
import {
  checkTour,
  commissionError,
  commissionHint,
  estimateKurus,
  isSoldDerived,
  toTourFields,
  tourFormValues,
} from './tourFormState'

interface TourFormProps {
  /** Absent for a new tour. */
  tourId?: number
  defaultType: TourType
  onSaved: (tourId: number) => void
  onCancel: () => void
}

export function TourForm(props: TourFormProps) {
  const { data, error, isLoading } = useRecord(readTour, props.tourId, 'turizm.tur_load_error')
  return isLoading ? <Loading /> : <TourEditor {...props} {...data} loadError={error} />
}

async function readTour(id: number) {
  const [stored, participants] = await Promise.all([
    api.turizm.tours.get(id),
    // The books hold the count to the participants anyway; without them only the hint is missing.
    api.turizm.participants.list({ tour_id: id }).catch(() => []),
  ])
  return stored && { stored, participantCount: participants.length }
}

function TourEditor(props: TourFormProps & { stored?: Tour; participantCount?: number; loadError: string }) {
  const { tourId, stored, participantCount = 0 } = props
  const t = useT()
  const form = useForm({
    initial: tourFormValues(stored, props.defaultType),
    check: values => checkTour(values, participantCount),
    save: values => {
      const fields = toTourFields(values, participantCount)
      return tourId ? api.turizm.tours.update(tourId, fields) : api.turizm.tours.create(fields)
    },
    onSaved: tour => props.onSaved(tour.id),
  })
  const { field, values } = form
  const isDerived = isSoldDerived(values, participantCount)
  const grossKurus = estimateKurus(values, participantCount)
  const manualCount = stored?.manual_sold_pax
  const derivedHints = [
    t('turizm.katilimci_sold_pax_derived', { count: participantCount }),
    ...(manualCount ? [t('turizm.katilimci_sold_pax_restore_hint', { count: manualCount })] : []),
  ]

  // The agency owes for the count that was typed before the participants took its place.
  const chooseAgency = (agency_cari_account_id: string) =>
    form.change({
      agency_cari_account_id,
      ...(agency_cari_account_id && isDerived && manualCount ? { sold_pax: String(manualCount) } : {}),
    })

  return (
    <Form
      form={form}
      title={t(tourId ? 'turizm.tur_form_edit' : 'turizm.tur_form_new')}
      loadError={props.loadError}
      onCancel={props.onCancel}
    >
      <SelectField {...field('type')} label={t('common.type')} options={TOUR_TYPE_OPTIONS} required />
      <TextField {...field('name')} label={t('common.name')} required data-autofocus />
      <TextField
        {...field('details')}
        label={t('turizm.tur_field_detail')}
        placeholder={t('turizm.tur_field_detail_placeholder')}
      />
      <DateField {...field('start_date')} ahead={TRIP_DAYS_AHEAD} label={t('common.start_date')} />
      <DateField {...field('end_date')} since={shortlyBefore(values.start_date)} label={t('common.end_date')} />
      <CariField
        {...field('agency_cari_account_id')}
        onChange={chooseAgency}
        label={t('turizm.tur_field_agency')}
        accountType="agency"
        stored={stored && { id: stored.agency_cari_account_id, name: null }}
      />
      {values.agency_cari_account_id && (
        <RateField
          {...field('agency_commission')}
          label={t('turizm.tur_field_commission')}
          error={commissionError(values)}
          hint={commissionError(values) ? undefined : commissionHint(values, grossKurus)}
        />
      )}
      <WholeNumberField
        {...field('capacity')}
        label={t('turizm.tur_field_capacity')}
        placeholder={t('turizm.tur_field_capacity_placeholder')}
      />
      <WholeNumberField
        {...field('sold_pax')}
        {...(isDerived && { value: String(participantCount), readOnly: true, hint: derivedHints.join(' ') })}
        label={t('turizm.tur_field_sold')}
        placeholder="0"
      />
      <MoneyField {...field('price_per_person')} label={t('turizm.tur_field_price', { symbol: getCurrencySymbol() })} />
      {grossKurus > 0 && <PreviewField label={t('turizm.tur_field_estimated')} value={formatKurus(grossKurus)} />}
      <TextField {...field('notes')} label={t('common.notes')} isWide />
    </Form>
  )
}
