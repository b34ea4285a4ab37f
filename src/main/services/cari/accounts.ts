import type { BalanceType, CariAccount, CariAccountInput } from '../../../shared/api/cari'
import type { Done, DoneMany } from '../../../shared/api/contract'
import { ACCOUNT_TYPE_KEYS } from '../../../shared/labels'
import { singleSpaced } from '../../../shared/textFold'
import { inTransaction } from '../../database/db'
import { insertRow, markDeleted, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { requireCariAccount } from './balances'
import { syncOpeningTransaction } from './movements'
import { findCariDeleteBlocker } from './owners'
import { allOrNone, recalculateSettlements } from './settlement'

const ACCOUNT_TYPES = Object.keys(ACCOUNT_TYPE_KEYS)
const OPENING_BALANCE_TYPES: readonly BalanceType[] = ['none', 'debt', 'credit']

type TextField = 'phone' | 'email' | 'tax_number' | 'tax_office' | 'address' | 'notes'
type Card = Pick<CariAccount, keyof CariAccountInput>

export function createCariAccount(input: CariAccountInput): CariAccount {
  const card: Card = {
    ...textFields(input),
    name: singleSpaced(String(input.name ?? '')).trim(),
    account_type: input.account_type || 'customer',
    opening_balance_kurus: Number(input.opening_balance_kurus ?? 0),
    opening_balance_type: input.opening_balance_type || 'none',
    is_active: input.is_active === false ? 0 : 1,
  }
  checkCard(card)
  assertOpeningSideChosen(card)
  return inTransaction(() => {
    const id = insertRow('cari_accounts', card)
    syncOpeningTransaction(id, card)
    return requireCariAccount(id)
  })
}

export function updateCariAccount(id: number, input: Partial<CariAccountInput>): CariAccount {
  const stored = requireCariAccount(id)
  const card: Card = {
    ...textFields({ ...stored, ...input }),
    name: singleSpaced(String(input.name ?? stored.name)).trim(),
    account_type: input.account_type ?? stored.account_type,
    opening_balance_kurus:
      input.opening_balance_kurus === undefined
        ? stored.opening_balance_kurus
        : Number(input.opening_balance_kurus ?? 0),
    opening_balance_type: input.opening_balance_type ?? stored.opening_balance_type,
    is_active: input.is_active === undefined ? stored.is_active : input.is_active === true ? 1 : 0,
  }
  checkCard(card)
  // A card stored with an amount but no side can still be renamed or switched off.
  if (input.opening_balance_kurus !== undefined || input.opening_balance_type !== undefined) {
    assertOpeningSideChosen(card)
  }
  return inTransaction(() => {
    updateRow('cari_accounts', id, card)
    syncOpeningTransaction(id, card)
    recalculateSettlements(id)
    return requireCariAccount(id)
  })
}

/** `guard` is for the user's own delete: an account that still matters is refused with the reason. */
export function softDeleteCariAccount(id: number, { guard = false } = {}): Done {
  const { name } = requireCariAccount(id)
  const reason = guard ? findCariDeleteBlocker(id) : null
  if (reason) throw new Error(t('errCore.cari_delete_blocked', { name, reason }))
  markDeleted('cari_accounts', id, { is_active: 0 })
  return { success: true }
}

export function bulkDeleteCariAccounts(
  ids: readonly number[] | null | undefined,
  options: { guard?: boolean } = {},
): DoneMany {
  return allOrNone(ids, id => softDeleteCariAccount(id, options))
}

function textFields(source: { [field in TextField]?: string | null }): Pick<Card, TextField> {
  return {
    phone: source.phone || null,
    email: source.email || null,
    tax_number: source.tax_number || null,
    tax_office: source.tax_office || null,
    address: source.address || null,
    notes: source.notes || null,
  }
}

function checkCard(card: Card): void {
  if (!card.name) throw new Error(t('errCore.cari_name_required'))
  if (!ACCOUNT_TYPES.includes(card.account_type)) throw new Error(t('errCore.cari_type_invalid'))
  if (!OPENING_BALANCE_TYPES.includes(card.opening_balance_type))
    throw new Error(t('errCore.cari_opening_type_invalid'))
  if (!Number.isSafeInteger(card.opening_balance_kurus) || card.opening_balance_kurus < 0) {
    throw new Error(t('errCore.cari_opening_amount_invalid'))
  }
}

function assertOpeningSideChosen({ opening_balance_kurus, opening_balance_type }: Card): void {
  if (opening_balance_kurus > 0 && opening_balance_type === 'none') {
    throw new Error(t('errCore.cari_opening_type_required'))
  }
}
