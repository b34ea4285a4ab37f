import { api } from '../../api'
import { useT } from '../../i18n'
import { requiredError } from '../../kit/checks'
import { Form } from '../../kit/Form'
import { TextField } from '../../kit/fields'
import { useForm } from '../../kit/useForm'
import type { InlineFormProps } from '../money/MovementsBlock'

const EMPTY_AGENCY_FORM = { name: '', phone: '', email: '', notes: '' }
const EMAIL_OR_NOTHING = /^([^\s@]+@[^\s@.]+(\.[^\s@.]+)*)?$/

export function AgencyForm({ onSaved, onCancel }: InlineFormProps) {
  const t = useT()
  const form = useForm({
    initial: EMPTY_AGENCY_FORM,
    check: ({ name, email }) => ({
      name: requiredError(name, t('turizm.acenta_name_required')),
      email: EMAIL_OR_NOTHING.test(email.trim()) ? undefined : t('turizm.acenta_email_invalid'),
    }),
    save: ({ name, phone, email, notes }) =>
      api.cari.create({
        name: name.trim(),
        phone: phone.trim() || null,
        email: email.trim() || null,
        notes: notes.trim() || null,
        account_type: 'agency',
        opening_balance_type: 'none',
      }),
    onSaved,
  })
  return (
    <Form form={form} title={t('turizm.acenta_new_card')} onCancel={onCancel}>
      <TextField {...form.field('name')} label={t('turizm.acenta_name_label')} />
      <TextField {...form.field('phone')} label={t('common.phone')} />
      <TextField {...form.field('email')} label={t('common.email')} inputMode="email" />
      <TextField {...form.field('notes')} label={t('common.note')} isWide />
    </Form>
  )
}
