import type {
  CashTransactionType,
  RecurringPaymentType,
  RecurringTemplate,
  RecurringTemplateInput,
} from '../../../shared/api/kasa'
import { t } from '../../i18n'
import { positiveAmountError, requiredError } from '../../kit/checks'
import type { FieldErrors } from '../../kit/useForm'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'

interface TemplateFormValues {
  name: string
  transaction_type: CashTransactionType
  /** As typed. */
  amount: string
  day_of_month: string
  category: string
  payment_type: RecurringPaymentType | ''
  /** Empty: the cash book chooses when it posts. */
  cash_account_id: string
  cari_account_id: string
  description: string
  is_active: boolean
}

const NEW_TEMPLATE: TemplateFormValues = {
  name: '',
  transaction_type: 'expense',
  amount: '',
  day_of_month: '1',
  category: '',
  payment_type: '',
  cash_account_id: '',
  cari_account_id: '',
  description: '',
  is_active: true,
}

export function toTemplateFormValues(template: RecurringTemplate | null): TemplateFormValues {
  if (!template) return NEW_TEMPLATE
  return {
    name: template.name,
    transaction_type: template.transaction_type,
    amount: formatKurus(template.amount_kurus),
    day_of_month: String(template.day_of_month),
    category: template.category ?? '',
    payment_type: template.payment_type ?? '',
    cash_account_id: String(template.cash_account_id ?? ''),
    cari_account_id: String(template.cari_account_id ?? ''),
    description: template.description ?? '',
    is_active: template.is_active === 1,
  }
}

export function checkTemplateForm(values: TemplateFormValues): FieldErrors<TemplateFormValues> {
  const day = Number(values.day_of_month)
  const isDay = Number.isInteger(day) && day >= 1 && day <= 31
  return {
    name: requiredError(values.name, t('recurring.err_name_required')),
    amount: positiveAmountError(values.amount, t('recurring.err_amount_invalid')),
    day_of_month: isDay ? undefined : t('recurring.err_day_invalid'),
  }
}

/** Whether the template is active is no part of this: only a new one says so, and a stored one has its own button. */
export function toTemplateInput(values: TemplateFormValues): RecurringTemplateInput {
  return {
    name: values.name.trim(),
    transaction_type: values.transaction_type,
    amount_kurus: parseAmountToKurusOrZero(values.amount),
    day_of_month: Number(values.day_of_month),
    category: values.category || null,
    payment_type: values.payment_type || null,
    cash_account_id: Number(values.cash_account_id) || null,
    cari_account_id: Number(values.cari_account_id) || null,
    description: values.description.trim() || null,
  }
}
