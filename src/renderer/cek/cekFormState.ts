import type { Check, CheckFields, CheckType } from '../../shared/api/cek'
import { t } from '../i18n'
import { positiveAmountError } from '../kit/checks'
import type { FieldErrors } from '../kit/useForm'
import { todayStr } from '../utils/dates'
import { formatKurus, parseAmountToKurusOrZero } from '../utils/money'

interface CekFormValues {
  check_type: CheckType
  /** As typed. */
  amount: string
  issue_date: string
  due_date: string
  check_no: string
  bank_name: string
  drawer: string
  cari_account_id: string
  notes: string
}

export function emptyCheckForm(): CekFormValues {
  return {
    check_type: 'received',
    amount: '',
    issue_date: todayStr(),
    due_date: '',
    check_no: '',
    bank_name: '',
    drawer: '',
    cari_account_id: '',
    notes: '',
  }
}

export function toCekFormValues(check: Check): CekFormValues {
  return {
    check_type: check.check_type,
    amount: formatKurus(check.amount_kurus),
    issue_date: check.issue_date,
    due_date: check.due_date,
    check_no: check.check_no ?? '',
    bank_name: check.bank_name ?? '',
    drawer: check.drawer ?? '',
    cari_account_id: String(check.cari_account_id ?? ''),
    notes: check.notes ?? '',
  }
}

export function checkCekForm(values: CekFormValues): FieldErrors<CekFormValues> {
  return {
    amount: positiveAmountError(values.amount),
    issue_date: values.issue_date ? undefined : t('cek.issue_date_required'),
    due_date: values.due_date ? undefined : t('cek.due_date_required'),
  }
}

export function toCheckFields(values: CekFormValues): Required<CheckFields> {
  return {
    check_type: values.check_type,
    amount_kurus: parseAmountToKurusOrZero(values.amount),
    issue_date: values.issue_date,
    due_date: values.due_date,
    check_no: values.check_no.trim() || null,
    bank_name: values.bank_name.trim() || null,
    drawer: values.drawer.trim() || null,
    cari_account_id: Number(values.cari_account_id) || null,
    notes: values.notes.trim() || null,
  }
}

/** Why the cheque's account can't be changed here, and what to do instead. */
export function cariLockNote({ source_type, related_sale_id, related_purchase_id, status }: Check): string | undefined {
  const isTraded = source_type === 'sale' || source_type === 'purchase' || related_sale_id || related_purchase_id
  if (isTraded) return t('cek.linked_cari_locked')
  return status === 'cleared' || status === 'bounced' ? t('errCore.cek_settled_cari_locked') : undefined
}
