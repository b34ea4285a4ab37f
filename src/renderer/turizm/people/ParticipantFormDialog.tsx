import type { ParticipantView } from '../../../shared/api/turizm'
import { api } from '../../api'
import { useT } from '../../i18n'
import { CariField } from '../../kit/CariField'
import { FormDialog } from '../../kit/FormDialog'
import { DateField, MoneyField, TextField } from '../../kit/fields'
import { MessageLine } from '../../kit/MessageLine'
import { useForm } from '../../kit/useForm'
import { todayStr } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'
import type { InlineFormProps } from '../money/MovementsBlock'
import { bindRestAccount, toUpfrontPayment, UpfrontFields } from '../money/upfrontPayment'
import type { People } from '../records/useRecordDetail'
import {
  participantFormValues,
  participantMoney,
  toParticipantFields,
  validateParticipantForm,
} from './participantFormState'
import { useRequestId } from './useRequestId'

/** What is still open of a record when its first person is added, whose price takes its place. */
export interface OpenRest {
  kurus: number
  account: { id: number | null; name: string | null }
}

interface ParticipantFormDialogProps extends InlineFormProps {
  parent: People['parent']
  /** Absent for a new one. */
  participant?: ParticipantView
  defaultPriceKurus?: number
  openRest?: OpenRest
  /** An agency pays for its tour, so the travellers have no price. */
  priceLocked?: boolean
}

const MAX_NAME_LENGTH = 120

export function ParticipantFormDialog(props: ParticipantFormDialogProps) {
  const { parent, participant, openRest, priceLocked, onSaved, onCancel } = props
  // An account goes on owing it, where a mere name would wipe it out. Without one, only what is paid at once has a price.
  const defaultPriceKurus = openRest?.account.id ? openRest.kurus : props.defaultPriceKurus
  const account = participant ? { id: participant.cari_account_id, name: participant.cari_name } : openRest?.account
  const t = useT()
  const requestId = useRequestId()
  const form = useForm({
    initial: participantFormValues(participant, defaultPriceKurus, account?.id),
    check: values => validateParticipantForm(values, participant),
    save: values => {
      const fields = toParticipantFields(values)
      if (participant) return api.turizm.participants.update(participant.id, fields)
      return api.turizm.participants.create({
        ...fields,
        [parent.column]: parent.id,
        request_id: requestId,
        payment: toUpfrontPayment(values),
      })
    },
    onSaved,
    failureText: 'turizm.katilimci_save_error',
  })
  const { field } = form
  const { priceKurus, remainderKurus, hasPayments, stuckText } = participantMoney(form.values, participant)
  const restHint = openRest && t('turizm.katilimci_price_replaces', { amount: formatCurrency(openRest.kurus) })
  const debtNotice = t('turizm.katilimci_cari_required_notice', { amount: formatCurrency(remainderKurus) })

  return (
    <FormDialog
      form={form}
      size="large"
      isHigh
      title={t(participant ? 'turizm.katilimci_form_edit_title' : 'turizm.katilimci_form_new_title')}
      onCancel={onCancel}
    >
      <TextField
        {...field('full_name')}
        label={t('turizm.katilimci_field_name')}
        maxLength={MAX_NAME_LENGTH}
        required
      />
      <DateField {...field('birth_date')} label={t('turizm.katilimci_field_birth_date')} max={todayStr()} />
      <TextField {...field('phone')} label={t('common.phone')} />
      <TextField {...field('email')} label={t('common.email')} />
      <TextField {...field('national_id')} label={t('turizm.katilimci_field_national_id')} />
      <MoneyField
        {...field('price')}
        label={t('turizm.katilimci_field_price')}
        readOnly={priceLocked}
        hint={priceLocked ? t('turizm.katilimci_price_agency_locked') : restHint}
      />
      <TextField {...field('notes')} label={t('common.notes')} isWide />
      {!participant && !priceLocked && (
        <UpfrontFields
          form={form}
          title={t('turizm.katilimci_payment_section')}
          label={t('turizm.katilimci_field_paid')}
          priceKurus={priceKurus}
        />
      )}
      <MessageLine warning={stuckText ?? (remainderKurus > 0 ? debtNotice : '')} />
      <CariField
        {...bindRestAccount(form, remainderKurus > 0)}
        label={t('turizm.katilimci_field_cari')}
        disabled={form.isBusy || hasPayments}
        stored={account}
        hint={hasPayments ? t('turizm.katilimci_cari_locked_hint') : undefined}
        addLabel={hasPayments ? undefined : t('turizm.katilimci_cari_new_btn')}
        isWide
      />
    </FormDialog>
  )
}
