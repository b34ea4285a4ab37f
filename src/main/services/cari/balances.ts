import type {
  CariAccount,
  CariAccountFilters,
  CariAccountWithBalance,
  CariBalance,
  CariName,
  CariSummary,
  CariTransaction,
  CariTransactionType,
} from '../../../shared/api/cari'
import { statement } from '../../database/db'
import { beginsWith, contains, likeParam } from '../../database/likeEscape'
import { dayRange, filterList, readList, searchIn } from '../../database/lists'
import { t } from '../../i18n'

/** The rows of a ledger that count. */
export const LIVE = 'is_deleted = 0 AND is_cancelled = 0'

const POSITIVE_EFFECT_TYPES: readonly CariTransactionType[] = ['debt', 'adjustment', 'payment']

/** The opening part comes from the card, so the opening row, which only shows it in the history, is left out. */
export const NET_KURUS = `
  CASE opening_balance_type WHEN 'debt' THEN opening_balance_kurus WHEN 'credit' THEN -opening_balance_kurus ELSE 0 END
  + COALESCE((
    SELECT SUM(CASE transaction_type
      ${POSITIVE_EFFECT_TYPES.map(type => `WHEN '${type}' THEN amount_kurus`).join(' ')}
      WHEN 'opening' THEN 0 ELSE -amount_kurus END)
    FROM cari_transactions WHERE cari_account_id = cari_accounts.id AND ${LIVE}
  ), 0)`

/** Accounts count as created on the business's calendar day, whatever zone the computer is set to. */
const CREATED_DAY = `date(created_at, '+3 hours')`

export function listCariAccounts(filters: CariAccountFilters = {}): CariAccountWithBalance[] {
  const { search, account_type, is_active } = filters
  const { conditions, values } = filterList({
    ...searchIn(['name'], search),
    type: [account_type, 'account_type = @type'],
    isActive: [typeof is_active === 'boolean' ? Number(is_active) : null, 'is_active = @isActive'],
    ...dayRange(CREATED_DAY, filters),
  })
  const rows = readList<CariAccount & { net_kurus: number }>(
    `SELECT *, ${NET_KURUS} AS net_kurus FROM cari_accounts WHERE is_deleted = 0${conditions} ORDER BY id DESC`,
    values,
  )
  return rows.map(({ net_kurus, ...account }) => Object.assign(account, { balance: balanceOf(net_kurus) }))
}

export function listCariNames(): CariName[] {
  return readList('SELECT id, name, account_type, is_active FROM cari_accounts WHERE is_deleted = 0 ORDER BY id DESC')
}

/** The newest accounts that may buy on credit, without their balances. */
export function listActiveCustomers(search: string, limit: number): Pick<CariAccount, 'id' | 'name'>[] {
  return statement<CariAccount>(`
    SELECT id, name FROM cari_accounts
    WHERE is_deleted = 0 AND is_active = 1 AND account_type IN ('customer', 'both') AND ${contains('name', 'search')}
    ORDER BY ${beginsWith('name', 'search')} DESC, id DESC LIMIT @limit`).all({ search: likeParam(search), limit })
}

export function getCariAccountById(id: number): CariAccount | null {
  return statement<CariAccount>('SELECT * FROM cari_accounts WHERE id = ? AND is_deleted = 0').get(id) ?? null
}

/** Also of an account that has been deleted since. */
export function getCariName(id: number | null): string | null {
  return statement<{ name: string }>('SELECT name FROM cari_accounts WHERE id = ?').get(id)?.name ?? null
}

export function requireCariAccount(id: number): CariAccount {
  const account = getCariAccountById(id)
  if (!account) throw new Error(t('errCore.cari_cari_not_found'))
  return account
}

export function getCariBalance(cariAccountId: number): CariBalance {
  const row = statement<{ net_kurus: number }>(
    `SELECT ${NET_KURUS} AS net_kurus FROM cari_accounts WHERE id = ? AND is_deleted = 0`,
  ).get(cariAccountId)
  if (!row) throw new Error(t('errCore.cari_cari_not_found'))
  return balanceOf(row.net_kurus)
}

export function getCariSummary(cariAccountId: number): CariSummary {
  return { account: requireCariAccount(cariAccountId), balance: getCariBalance(cariAccountId) }
}

/** What a movement adds to its account's balance; the opening row shows the card's opening balance. */
export function getBalanceEffect(
  { transaction_type, amount_kurus }: Pick<CariTransaction, 'transaction_type' | 'amount_kurus'>,
  { opening_balance_type }: Pick<CariAccount, 'opening_balance_type'>,
): number {
  if (transaction_type === 'opening') {
    return opening_balance_type === 'none' ? 0 : opening_balance_type === 'debt' ? amount_kurus : -amount_kurus
  }
  return POSITIVE_EFFECT_TYPES.includes(transaction_type) ? amount_kurus : -amount_kurus
}

function balanceOf(netKurus: number): CariBalance {
  return {
    netKurus,
    amountKurus: Math.abs(netKurus),
    type: netKurus > 0 ? 'debt' : netKurus < 0 ? 'credit' : 'none',
  }
}
