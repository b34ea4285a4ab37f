/** The current accounts. Every module posts its debts and collections through here and takes them back here. */
export {
  ACCOUNT_TYPES,
  bulkDeleteCariAccounts,
  createCariAccount,
  OPENING_BALANCE_TYPES,
  softDeleteCariAccount,
  updateCariAccount,
} from './cari/accounts'
export { getCariAccountById, getCariBalance, getCariSummary, listCariAccounts } from './cari/balances'
export { cancelCariTransaction, createCariTransaction, listCariTransactions, TRANSACTION_TYPES } from './cari/movements'
export { findCariDeleteBlocker, findCariTransactionSource } from './cari/owners'
export { getOpenCariItems, recalculateSettlements, settleAccountsOnce } from './cari/settlement'
