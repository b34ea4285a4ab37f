import { useT } from '../../i18n'
import { CollectForm, type Collection } from '../../kit/CollectForm'
import { amountsLine } from '../figures'
import type { InlineFormProps } from './MovementsBlock'

interface CollectPaymentFormProps extends InlineFormProps {
  /** Says what is collected for, where the page has several records. */
  subject?: string
  totalKurus: number
  paidKurus: number
  remainingKurus: number
  withAccount: boolean
  onConfirm: (payment: Collection) => Promise<unknown>
}

const TEXTS = {
  amount: 'turizm.tahsilat_field_amount',
  fillRemaining: 'turizm.tahsilat_pay_all',
  exceeds: 'turizm.tahsilat_exceeds_remaining',
  failure: 'turizm.tahsilat_error',
} as const

/** A payment on a service, or from the agency of a tour. */
export function CollectPaymentForm(props: CollectPaymentFormProps) {
  const { subject, totalKurus, paidKurus, remainingKurus } = props
  const t = useT()
  return (
    <CollectForm
      remainingKurus={remainingKurus}
      texts={TEXTS}
      asks={props.withAccount ? 'account' : 'method'}
      collect={props.onConfirm}
      onCollected={props.onSaved}
      onCancel={props.onCancel}
    >
      <div className="wide">
        <h3>{t('turizm.tahsilat_form_title')}</h3>
        <p>
          {subject && `${subject} · `}
          {amountsLine(
            ['turizm.tahsilat_total', totalKurus],
            ['turizm.tahsilat_paid', paidKurus],
            ['turizm.tahsilat_remaining', remainingKurus],
          )}
        </p>
      </div>
    </CollectForm>
  )
}
