/*
 * Edits one customer request or creates a new one. The stored record is read first, turned into
 * plain text values for the fields, checked on save, and turned back into the fields the api
 * takes, with amounts in kuruş and blanks as null. Status travels apart from the other wishes,
 * because it may be sent only for an existing request that is not yet fulfilled.
 */
import type { CustomerRequest, PropertyType, RequestFields } from '../../../shared/api/emlak'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { nonNegativeAmountError, requiredError, wholeNumberError } from '../../kit/checks'
import { Form } from '../../kit/Form'
import { MoneyField, SelectField, TextAreaField, TextField, WholeNumberField } from '../../kit/fields'
import { Loading } from '../../kit/Loading'
import { useForm } from '../../kit/useForm'
import { useRecord } from '../../kit/useRecord'
import { optionList } from '../../utils/labels'
import { formatKurusOrBlank, parseAmountToKurusOrZero } from '../../utils/money'
import { parseWholeNumber } from '../../utils/parseNumber'
import { LISTING_TYPE_OPTIONS, PROPERTY_TYPE_OPTIONS } from '../emlakLabels'
import { PHONE_PLACEHOLDER } from '../form/ListingFields'

interface RequestFormProps {
  /** Null for a new request. */
  id: number | null
  onDone: () => void
}

/**
 * Derived from toFormValues, so a field added there is at once known to the check and to both
 * functions that build the saved fields.
 */
type RequestFormValues = ReturnType<typeof toFormValues>

/** Only a link to a property fulfils a request. */
const STATUS_OPTIONS = optionList([
  ['aktif', 'emlak.req_status_aktif'],
  ['vazgecti', 'emlak.req_status_vazgecti'],
])

/**
 * Split from LoadedForm so that useForm first runs when the record has arrived; its initial values
 * are built from the stored request, not from an empty one.
 */
export function RequestForm(props: RequestFormProps) {
  const stored = useRecord(
    api.emlak.requests.get,
    props.id,
    'emlak.req_load_error',
    'errTravel.realEstateRequest_not_found',
  )
  if (stored.isLoading) return <Loading />
  return <LoadedForm {...props} stored={stored.data} loadError={stored.error} />
}

/**
 * When reading fails, stored is undefined although id is set, and the fields hold the defaults of
 * a new request. Passing loadError to the form is what keeps these from being saved over the real
 * record.
 */
function LoadedForm(props: RequestFormProps & { stored: CustomerRequest | undefined; loadError: string }) {
  const { id, stored, loadError, onDone } = props
  const t = useT()
  const isFulfilled = stored?.status === 'karsilandi'
  // False for a new request, for a fulfilled one and after a failed read; then neither the status
  // field is shown nor a status sent.
  const hasStatus = stored !== undefined && !isFulfilled
  const form = useForm({
    initial: toFormValues(stored),
    check: checkRequest,
    save: values => {
      // Spreading false adds no keys, so without a status the saved object lacks both status and
      // give_up_note instead of carrying them as null.
      const fields = { ...toWishes(values), ...(hasStatus && toStatus(values)) }
      return id ? api.emlak.requests.update(id, fields) : api.emlak.requests.create(fields)
    },
    onSaved: onDone,
  })
  const { field, values } = form

  return (
    <Form
      form={form}
      title={t(id ? 'emlak.req_form_edit' : 'emlak.req_form_new')}
      loadError={loadError}
      onCancel={onDone}
    >
      <TextField {...field('customer_name')} label={t('emlak.req_field_name')} required />
      <TextField {...field('customer_phone')} label={t('emlak.req_field_phone')} placeholder={PHONE_PLACEHOLDER} />
      <SelectField
        {...field('request_type')}
        label={t('emlak.req_field_type')}
        options={LISTING_TYPE_OPTIONS}
        disabled={form.isBusy || isFulfilled}
      />
      <SelectField
        {...field('property_type')}
        label={t('emlak.req_field_property_type')}
        options={PROPERTY_TYPE_OPTIONS}
        emptyLabel={t('emlak.req_any_type')}
      />
      <MoneyField {...field('budget_min_str')} label={t('emlak.req_field_budget_min')} />
      <MoneyField {...field('budget_max_str')} label={t('emlak.req_field_budget_max')} />
      <TextField {...field('region')} label={t('emlak.req_field_region')} />
      <WholeNumberField {...field('room_count')} label={t('emlak.req_field_room')} />
      <WholeNumberField {...field('area_m2')} label={t('emlak.req_field_area')} />
      {hasStatus && <SelectField {...field('status')} label={t('common.status')} options={STATUS_OPTIONS} />}
      {values.status === 'vazgecti' && (
        <TextField {...field('give_up_note')} label={t('emlak.req_field_give_up_note')} isWide />
      )}
      <TextAreaField {...field('notes')} label={t('emlak.req_field_notes')} rows={3} isWide />
    </Form>
  )
}

/** Of a stored request, or of a new one. */
function toFormValues(stored?: CustomerRequest) {
  // Fields the inputs edit as text must never be undefined, hence the blanks. A missing room count
  // becomes '' and a stored 3 becomes '3'; wrapping with String before the fallback would show
  // "undefined".
  return {
    customer_name: stored?.customer_name ?? '',
    customer_phone: stored?.customer_phone ?? '',
    request_type: stored?.request_type ?? 'kiralik',
    property_type: (stored?.property_type ?? '') as PropertyType | '',
    budget_min_str: formatKurusOrBlank(stored?.budget_min_kurus),
    budget_max_str: formatKurusOrBlank(stored?.budget_max_kurus),
    region: stored?.region ?? '',
    room_count: String(stored?.room_count ?? ''),
    area_m2: String(stored?.area_m2 ?? ''),
    notes: stored?.notes ?? '',
    status: stored?.status ?? 'aktif',
    give_up_note: stored?.give_up_note ?? '',
  }
}

function checkRequest(values: RequestFormValues) {
  // The keys are those of the form values, which ties each message to its field. The texts are
  // looked up when the check runs, so they follow the current language.
  return {
    customer_name: requiredError(values.customer_name, t('emlak.req_name_required')),
    budget_min_str: nonNegativeAmountError(values.budget_min_str),
    budget_max_str: nonNegativeAmountError(values.budget_max_str),
    room_count: wholeNumberError(values.room_count),
    area_m2: wholeNumberError(values.area_m2),
  }
}

/**
 * Optional texts are trimmed and sent as null when nothing remains, so a region of two spaces is
 * stored like an empty one. The name needs no such fallback, as the check requires it.
 */
function toWishes(values: RequestFormValues): RequestFields {
  return {
    customer_name: values.customer_name.trim(),
    customer_phone: values.customer_phone.trim() || null,
    request_type: values.request_type,
    property_type: values.property_type || null,
    budget_min_kurus: parseAmountToKurusOrZero(values.budget_min_str),
    budget_max_kurus: parseAmountToKurusOrZero(values.budget_max_str),
    region: values.region.trim() || null,
    room_count: parseWholeNumber(values.room_count),
    area_m2: parseWholeNumber(values.area_m2),
    notes: values.notes.trim() || null,
  }
}

function toStatus({ status, give_up_note: note }: RequestFormValues): RequestFields {
  // The note is kept only together with giving up. With 'vazgecti' and " moved " it becomes
  // "moved"; with 'aktif', or with a note of spaces only, it becomes null, so reopening a request
  // in the form also clears its old note.
  return { status, give_up_note: (status === 'vazgecti' && note.trim()) || null }
}
