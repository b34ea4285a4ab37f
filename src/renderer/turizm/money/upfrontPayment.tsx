import type { CashPaymentType } from '../../../shared/api/kasa'
import type { UpfrontPayment } from '../../../shared/api/turizm'
import { type TextKey, t, useT } from '../../i18n'
import { nonNegativeAmountError } from '../../kit/checks'
import { FieldGroup } from '../../kit/Form'
import { MoneyField } from '../../kit/fields'
import { bindPaymentMethod, PaymentMethodFields, type PaymentMethodValues } from '../../kit/PaymentMethodFields'
import type { FieldErrors, FormPart } from '../../kit/useForm'
import { todayStr } from '../../utils/dates'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'

/** What is paid together with a new participant or visa application. */
interface UpfrontValues extends PaymentMethodValues {
  paid: string
}

export function emptyUpfront(): UpfrontValues {
  return { paid: '', payment_type: '', cash_account_id: '', date: todayStr() }
}

export function checkUpfront(values: UpfrontValues, priceKurus: number, exceeds: TextKey): FieldErrors<UpfrontValues> {
  const paidKurus = parseAmountToKurusOrZero(values.paid)
  const paid = nonNegativeAmountError(values.paid) ?? (paidKurus > priceKurus ? t(exceeds) : undefined)
  return { paid, date: !paid && paidKurus > 0 && !values.date ? t('turizm.katilimci_date_required') : undefined }
}

/** Nothing when nothing is paid. */
export function toUpfrontPayment(values: UpfrontValues): UpfrontPayment | undefined {
  const paidKurus = parseAmountToKurusOrZero(values.paid)
  if (paidKurus <= 0) return undefined
  return {
    paid_kurus: paidKurus,
    payment_type: (values.payment_type as CashPaymentType) || null,
    cash_account_id: Number(values.cash_account_id) || null,
    payment_date: values.date,
  }
}

/** For the account that carries an open rest. Its refusal goes with the rest, as after "Paid in Full". */
export function bindRestAccount(form: FormPart<{ cari_account_id: string }>, isRequired: boolean) {
  const account = form.field('cari_account_id')
  return { ...account, required: isRequired, error: isRequired ? account.error : undefined }
}

interface UpfrontFieldsProps {
  form: FormPart<UpfrontValues>
  title: string
  label: string
  priceKurus: number
}

export function UpfrontFields({ form, title, label, priceKurus }: UpfrontFieldsProps) {
  const t = useT()
  const quickButton = (text: TextKey, paid: string) => (
    <button type="button" className="btn" disabled={form.isBusy} onClick={() => form.change({ paid })}>
      {t(text)}
    </button>
  )
  return (
    <FieldGroup title={title}>
      <MoneyField {...form.field('paid')} label={label} />
      {/* Before the fields that they bring up, so that a second click finds them in their place. */}
      <div className="bar beside-field">
        {quickButton('turizm.katilimci_btn_all_paid', formatKurus(priceKurus))}
        {quickButton('turizm.katilimci_btn_none_paid', '')}
      </div>
      <PaymentMethodFields {...bindPaymentMethod(form)} hidden={parseAmountToKurusOrZero(form.values.paid) <= 0} />
    </FieldGroup>
  )
}
