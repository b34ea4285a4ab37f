import { useT } from '../i18n'
import { FieldGroup } from '../kit/Form'
import { DateField, SelectField, TextField } from '../kit/fields'
import type { FieldBinding } from '../kit/useForm'
import { shortlyBefore } from '../utils/dates'
import { AIRLINE_PROVIDERS } from '../utils/labels'

/** Groups of fields that a form shows for some payments and categories only; each binds its own fields. */
interface GroupProps<Name extends string> {
  /** A form's `field`. */
  field: (name: Name) => FieldBinding<string>
}

type AirlineTicketField = 'provider' | 'provider_custom' | 'ticket_no' | 'passenger_name'

/** With the provider `other`, its typed name is what the caller saves. */
export function AirlineTicketFields({ field }: GroupProps<AirlineTicketField>) {
  const t = useT()
  const provider = field('provider')
  return (
    <FieldGroup title={t('kasa_category.airline_income')}>
      <SelectField
        {...provider}
        label={t('kasa.provider')}
        options={AIRLINE_PROVIDERS}
        emptyLabel={t('common.select')}
      />
      {provider.value === 'other' && (
        <TextField
          {...field('provider_custom')}
          label={t('kasa.provider_name')}
          placeholder={t('kasa.provider_name_placeholder')}
        />
      )}
      <TextField {...field('ticket_no')} label={t('kasa.ticket_no')} placeholder={t('kasa.ticket_no_placeholder')} />
      <TextField {...field('passenger_name')} label={t('kasa.passenger_name')} placeholder={t('kasa.name_surname')} />
    </FieldGroup>
  )
}

export function CardPaymentFields({ field }: GroupProps<'card_holder' | 'card_no'>) {
  const t = useT()
  const cardNo = field('card_no')
  return (
    <FieldGroup title={t('payment_type.card')}>
      <TextField {...field('card_holder')} label={t('kasa.card_holder')} placeholder={t('kasa.name_surname')} />
      <TextField
        {...cardNo}
        onChange={text => cardNo.onChange(text.replace(/\D/g, '').slice(0, 4))}
        label={t('kasa.card_no')}
        placeholder={t('kasa.card_no_placeholder')}
        inputMode="numeric"
      />
    </FieldGroup>
  )
}

export function TransferSenderFields({ field }: GroupProps<'bank_name' | 'iban'>) {
  const t = useT()
  return (
    <FieldGroup title={t('kasa.sender_info')}>
      <TextField {...field('bank_name')} label={t('kasa.bank_name')} placeholder={t('common.bank_placeholder')} />
      <TextField {...field('iban')} label={t('kasa.iban')} placeholder={t('kasa.iban_placeholder')} />
    </FieldGroup>
  )
}

type CheckFieldsProps = GroupProps<'check_no' | 'check_drawer' | 'check_bank' | 'check_due_date'> & {
  /** The entry's. */
  date: string
}

export function CheckFields({ field, date }: CheckFieldsProps) {
  const t = useT()
  return (
    <FieldGroup title={t('common.check_info')}>
      <TextField
        {...field('check_no')}
        label={t('common.check_no_label')}
        placeholder={t('common.check_no_placeholder')}
      />
      <TextField
        {...field('check_drawer')}
        label={t('common.drawer_label')}
        placeholder={t('common.drawer_placeholder')}
        required
      />
      <TextField
        {...field('check_bank')}
        label={t('common.bank_optional')}
        placeholder={t('common.bank_placeholder')}
      />
      <DateField {...field('check_due_date')} since={shortlyBefore(date)} label={t('common.due_date')} required />
    </FieldGroup>
  )
}
