import { useLayoutEffect } from 'react'
import { CLOSED_STATUSES, type PropertyRecord } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { FormFoot } from '../../kit/Form'
import { TextArea } from '../../kit/inputs'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { useCariNames } from '../../kit/useCariNames'
import { useConfirm } from '../../kit/useConfirm'
import { type FormState, useForm } from '../../kit/useForm'
import { useLatest } from '../../kit/useLatest'
import { useRecord } from '../../kit/useRecord'
import { FormPhotos } from '../photos/FormPhotos'
import type { RequestLink } from '../requests/requestLink'
import { CommissionFields } from './CommissionFields'
import { commissionPayer } from './commissionPayer'
import { BuyerFields, TenantFields } from './DealFields'
import { GeneralFields, LocationFields } from './ListingFields'
import {
  checkProperty,
  type PropertyFormValues,
  toPropertyFields,
  toPropertyFormValues,
  withConsequences,
} from './propertyFormState'
import { findRentWarning } from './rentWarning'
import { useAfterSaving } from './useAfterSaving'

interface PropertyFormProps {
  /** Null for a new property. */
  propertyId: number | null
  link?: RequestLink
  onSaved: (propertyId: number) => void
  onCancel: () => void
}

export function PropertyForm(props: PropertyFormProps) {
  const stored = useRecord(
    api.emlak.properties.get,
    props.propertyId,
    'emlak.detail_load_error',
    'errTravel.realEstate_not_found',
  )
  if (stored.isLoading) return <Loading />
  return <LoadedForm {...props} stored={stored.data} loadError={stored.error} />
}

type LoadedFormProps = PropertyFormProps & { stored: PropertyRecord | undefined; loadError: string }

function LoadedForm({ propertyId, link, stored, loadError, onSaved, onCancel }: LoadedFormProps) {
  const t = useT()
  const accounts = useCariNames().names
  const { ask, dialog } = useConfirm()
  const { picks, setPicks, ...afterSaving } = useAfterSaving(link?.requestId)

  /** The values as they are saved, and what was collected from the commission's payer. */
  const withPayer = (values: PropertyFormValues): [PropertyFormValues, number] => {
    const payer = commissionPayer(values, stored, accounts)
    return [{ ...values, commission_cari_account_id: payer.id }, payer.collectedKurus]
  }
  const plainForm = useForm({
    initial: toPropertyFormValues(stored),
    check: values => checkProperty(...withPayer(values)),
    beforeSave: async values => {
      const warning = stored && (await findRentWarning(stored, values, accounts))
      return warning ? ask(warning) : true
    },
    save: async values => {
      const fields = toPropertyFields(...withPayer(values))
      const { create, update } = api.emlak.properties
      const saved = await (propertyId ? update(propertyId, fields) : create(fields))
      await afterSaving.finish(saved)
      return saved
    },
    onSaved: saved => onSaved(saved.id),
  })
  const form = { ...withFieldRules(plainForm), isDirty: plainForm.isDirty || picks.length > 0 }

  // As a change, so that leaving the form asks about it.
  const change = useLatest(plainForm.change)
  useLayoutEffect(() => link && change.current(link.prefill), [link, change])

  return (
    <>
      <h2>{t(propertyId ? 'emlak.form_title_edit' : 'emlak.form_title_new')}</h2>
      <form className="estate-form" noValidate onSubmit={form.submit}>
        <MessageLine error={loadError} />
        <div className="estate-main">
          <GeneralFields form={form} isListingFixed={link !== undefined} />
          <LocationFields form={form} />
          <FormPhotos stored={stored?.photos} picks={picks} onPicks={setPicks} isSaving={form.isBusy} />
          <Block title={t('common.notes')}>
            <TextArea
              {...form.field('notes')}
              aria-label={t('common.notes')}
              placeholder={t('common.optional_notes')}
              rows={3}
            />
          </Block>
        </div>
        <div className="estate-deal">
          <BuyerFields form={form} stored={stored} />
          <TenantFields form={form} stored={stored} />
          {CLOSED_STATUSES.includes(form.values.transaction_status) && (
            <CommissionFields form={form} stored={stored} payer={commissionPayer(form.values, stored, accounts)} />
          )}
        </div>
        <FormFoot form={form} onCancel={onCancel} loadError={loadError} error={form.error} />
      </form>
      {dialog}
      {afterSaving.dialog}
    </>
  )
}

function withFieldRules(form: FormState<PropertyFormValues>): FormState<PropertyFormValues> {
  return {
    ...form,
    field: name => ({
      ...form.field(name),
      onChange: value => form.change(withConsequences(form.values, { [name]: value })),
    }),
  }
}
