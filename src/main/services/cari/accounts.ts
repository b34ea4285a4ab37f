import type { AccountType, BalanceType, CariAccount, CariAccountInput } from '../../../shared/api/cari'
import { inTransaction, statement } from '../../database/db'
import { t } from '../../i18n'
import { requireCariAccount } from './balances'
import { insertCariTransaction } from './movements'
import { findCariDeleteBlocker } from './owners'
import { recalculateSettlements } from './settlement'

const ACCOUNT_TYPES: readonly AccountType[] = ['customer', 'supplier', 'both', 'agency']
const OPENING_BALANCE_TYPES: readonly BalanceType[] = ['none', 'debt', 'credit']

type TextField = 'phone' | 'email' | 'tax_number' | 'tax_office' | 'address' | 'notes'
type Card = Pick<
  CariAccount,
  TextField | 'name' | 'account_type' | 'opening_balance_kurus' | 'opening_balance_type' | 'is_active'
>

export function createCariAccount(input: CariAccountInput): CariAccount {
  const card: Card = {
    ...textFields(input),
    name: String(input.name ?? '').trim(),
    account_type: input.account_type || 'customer',
    opening_balance_kurus: Number(input.opening_balance_kurus ?? 0),
    opening_balance_type: input.opening_balance_type || 'none',
    is_active: input.is_active === false ? 0 : 1,
  }
  checkCard(card)
  assertOpeningSideChosen(card)
  return inTransaction(() => {
    const now = new Date().toISOString()
    const { lastInsertRowid } = statement(`
      INSERT INTO cari_accounts (
        name, account_type, phone, email, tax_number, tax_office, address, notes,
        opening_balance_kurus, opening_balance_type, is_active, created_at, updated_at
      ) VALUES (
        @name, @account_type, @phone, @email, @tax_number, @tax_office, @address, @notes,
        @opening_balance_kurus, @opening_balance_type, @is_active, @now, @now
      )`).run({ ...card, now })
    const id = Number(lastInsertRowid)
    syncOpeningTransaction(id, card)
    return requireCariAccount(id)
  })
}

export function updateCariAccount(id: number, input: Partial<CariAccountInput>): CariAccount {
  const stored = requireCariAccount(id)
  const card: Card = {
    ...textFields({ ...stored, ...input }),
    name: String(input.name ?? stored.name).trim(),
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
    statement(`
      UPDATE cari_accounts SET
        name = @name, account_type = @account_type, phone = @phone, email = @email, tax_number = @tax_number,
        tax_office = @tax_office, address = @address, notes = @notes, opening_balance_kurus = @opening_balance_kurus,
        opening_balance_type = @opening_balance_type, is_active = @is_active, updated_at = @now
      WHERE id = @id`).run({ ...card, id, now: new Date().toISOString() })
    syncOpeningTransaction(id, card)
    recalculateSettlements(id)
    return requireCariAccount(id)
  })
}

/** `guard` is for the user's own delete: an account that still matters is refused with the reason. */
export function softDeleteCariAccount(id: number, { guard = false } = {}): { success: true } {
  const { name } = requireCariAccount(id)
  const reason = guard ? findCariDeleteBlocker(id) : null
  if (reason) throw new Error(t('errCore.cari_delete_blocked', { name, reason }))
  const now = new Date().toISOString()
  statement('UPDATE cari_accounts SET is_deleted = 1, is_active = 0, deleted_at = ?, updated_at = ? WHERE id = ?').run(
    now,
    now,
    id,
  )
  return { success: true }
}

export function bulkDeleteCariAccounts(
  ids: readonly number[] | null | undefined,
  options: { guard?: boolean } = {},
): { success: true; count: number } {
  if (!ids?.length) return { success: true, count: 0 }
  inTransaction(() => {
    for (const id of ids) softDeleteCariAccount(id, options)
  })
  return { success: true, count: ids.length }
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

/** Keeps one opening row in the history for as long as the card has an opening balance. */
function syncOpeningTransaction(cariAccountId: number, card: Card): void {
  const now = new Date().toISOString()
  const row = statement<{ id: number }>(`
    SELECT id FROM cari_transactions
    WHERE cari_account_id = ? AND transaction_type = 'opening' AND is_deleted = 0 AND is_cancelled = 0
    ORDER BY id DESC LIMIT 1`).get(cariAccountId)
  if (card.opening_balance_kurus > 0 && card.opening_balance_type !== 'none') {
    if (row) {
      statement('UPDATE cari_transactions SET amount_kurus = ?, updated_at = ? WHERE id = ?').run(
        card.opening_balance_kurus,
        now,
        row.id,
      )
    } else {
      insertCariTransaction({
        cariAccountId,
        type: 'opening',
        amountKurus: card.opening_balance_kurus,
        description: t('errCore.desc_opening_balance'),
        date: now,
        dueDate: null,
        cashTransactionId: null,
      })
    }
  } else if (row) {
    statement('UPDATE cari_transactions SET is_deleted = 1, updated_at = ? WHERE id = ?').run(now, row.id)
  }
}
