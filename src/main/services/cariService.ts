/** The current accounts. Every module posts its debts and collections through here and takes them back here. */
export {
  bulkDeleteCariAccounts,
  createCariAccount,
  softDeleteCariAccount,
  updateCariAccount,
} from './cari/accounts'
export { getCariAccountById, getCariBalance, getCariSummary, listCariAccounts, NET_KURUS } from './cari/balances'
export {
  cancelCariTransaction,
  createCariTransaction,
  listCariTransactions,
  moveCariTransactions,
} from './cari/movements'
export { getOpenCariItems, recalculateSettlements, settleAccountsOnce } from './cari/settlement'
