import type { ParticipantView } from '../../../shared/api/turizm'
import { api } from '../../api'
import { useT } from '../../i18n'
import { CollectForm } from '../../kit/CollectForm'
import { amountsLine } from '../figures'
import type { InlineFormProps } from '../money/MovementsBlock'
import { useRequestId } from './useRequestId'

const TEXTS = {
  amount: 'turizm.katilimci_pay_field_amount',
  fillRemaining: 'turizm.katilimci_pay_all',
  exceeds: 'turizm.katilimci_pay_exceeds',
  failure: 'turizm.katilimci_pay_error',
} as const

export function ParticipantPaymentDialog(props: InlineFormProps & { participant: ParticipantView }) {
  const { participant, onSaved, onCancel } = props
  const t = useT()
  const requestId = useRequestId()
  return (
    <CollectForm
      dialogTitle={t('turizm.katilimci_pay_title', { name: participant.full_name })}
      remainingKurus={participant.remaining_kurus}
      texts={TEXTS}
      asks="account"
      isDateOptional
      submitLabel={t('common.save')}
      collect={({ transaction_date, cash_account_id = null, ...payment }) =>
        api.turizm.participants.addPayment(participant.id, {
          ...payment,
          cash_account_id,
          date: transaction_date || null,
          request_id: requestId,
        })
      }
      onCollected={onSaved}
      onCancel={onCancel}
    >
      <p className="wide">
        {amountsLine(
          ['turizm.katilimci_col_price', participant.price_kurus],
          ['turizm.katilimci_col_paid', participant.paid_kurus],
          ['turizm.katilimci_col_remaining', participant.remaining_kurus],
        )}
      </p>
    </CollectForm>
  )
}
