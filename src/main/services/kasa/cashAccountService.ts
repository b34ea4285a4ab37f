import type { Done } from '../../../shared/api/contract'
import type {
  CashAccount,
  CashAccountInput,
  CashAccountType,
  CashPaymentType,
  CashTransactionType,
} from '../../../shared/api/kasa'
import { inTransaction, statement } from '../../database/db'
import { insertRow, timeStamp, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { isEmpty, requiredText, wholeNumber } from '../../utils/fields'
import { getSetting, setSetting } from '../settings/settingsStore'

const DEFAULT_ACCOUNT_SETTING = 'default_cash_account_id'

/** Card money reaches the terminal's account and a transfer the bank; everything else starts in the default account. */
const ACCOUNT_TYPE_BY_PAYMENT: { readonly [payment in CashPaymentType]?: CashAccountType } = {
  card: 'pos',
  transfer: 'banka',
}

export function listCashAccounts(): CashAccount[] {
  return statement<CashAccount>(
    'SELECT * FROM cash_accounts WHERE is_deleted = 0 AND is_active = 1 ORDER BY is_default DESC, id',
  ).all()
}

export function listAllCashAccounts(): CashAccount[] {
  return statement<CashAccount>(
    'SELECT * FROM cash_accounts WHERE is_deleted = 0 ORDER BY is_default DESC, is_active DESC, id',
  ).all()
}

export function getCashAccountById(id: number): CashAccount | null {
  return statement<CashAccount>('SELECT * FROM cash_accounts WHERE id = ? AND is_deleted = 0').get(id) ?? null
}

export function createCashAccount(data: CashAccountInput): CashAccount {
  const id = insertRow('cash_accounts', {
    name: validName(data.name),
    account_type: data.account_type || 'kasa',
    opening_balance_kurus: validOpeningKurus(data.opening_balance_kurus, 0),
  })
  return requireCashAccount(id)
}

export function updateCashAccount(id: number, data: CashAccountInput): CashAccount {
  const stored = requireCashAccount(id)
  updateRow('cash_accounts', id, {
    name: validName(data.name ?? stored.name),
    account_type: data.account_type || stored.account_type,
    opening_balance_kurus: validOpeningKurus(data.opening_balance_kurus, stored.opening_balance_kurus),
  })
  return requireCashAccount(id)
}

export function deactivateCashAccount(id: number): Done {
  if (requireCashAccount(id).is_default) throw new Error(t('errCore.kasahesap_default_deactivate'))
  return setActive(id, 0)
}

export function activateCashAccount(id: number): Done {
  requireCashAccount(id)
  return setActive(id, 1)
}

export function setDefaultCashAccount(id: number): Done {
  return inTransaction(() => {
    if (!requireCashAccount(id).is_active) throw new Error(t('errCore.kasahesap_not_found'))
    statement('UPDATE cash_accounts SET is_default = 0, updated_at = ? WHERE is_default = 1').run(timeStamp())
    updateRow('cash_accounts', id, { is_default: 1 })
    setSetting(DEFAULT_ACCOUNT_SETTING, String(id))
    return { success: true }
  })
}

export function getDefaultCashAccountId(): number | null {
  const stored = getSetting(DEFAULT_ACCOUNT_SETTING)
  return stored ? Number.parseInt(stored, 10) : null
}

/** Only an income is routed: how an expense was paid doesn't tell which account the money left. */
export function getAccountIdForPayment(
  paymentType: CashPaymentType | null | undefined,
  transactionType: CashTransactionType,
): number | null {
  const accountType = paymentType && ACCOUNT_TYPE_BY_PAYMENT[paymentType]
  if (transactionType !== 'income' || !accountType) return null
  const oldest = statement<{ id: number | null }>(
    'SELECT MIN(id) AS id FROM cash_accounts WHERE account_type = ? AND is_active = 1 AND is_deleted = 0',
  ).get(accountType)
  return oldest?.id ?? null
}

function requireCashAccount(id: number): CashAccount {
  const account = getCashAccountById(id)
  if (!account) throw new Error(t('errCore.kasahesap_not_found'))
  return account
}

function setActive(id: number, isActive: 0 | 1): Done {
  updateRow('cash_accounts', id, { is_active: isActive })
  return { success: true }
}

function validName(name: string | null | undefined): string {
  return requiredText(name, 'errCore.kasahesap_name_required')
}

function validOpeningKurus(given: unknown, fallbackKurus: number): number {
  return wholeNumber(isEmpty(given) ? fallbackKurus : given, 'errCore.kasahesap_opening_invalid')
}
