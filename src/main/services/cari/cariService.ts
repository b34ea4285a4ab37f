/** The current accounts. Every module posts its debts and collections through here and takes them back here. */
export {
  bulkDeleteCariAccounts,
  createCariAccount,
  softDeleteCariAccount,
  updateCariAccount,
} from './accounts'
export {
  getCariAccountById,
  getCariBalance,
  getCariName,
  getCariSummary,
  listActiveCustomers,
  listCariAccounts,
  listCariNames,
  NET_KURUS,
} from './balances'
export {
  cancelCariTransaction,
  createCariTransaction,
  getCariTransaction,
  listCariTransactions,
  moveCariTransactions,
  renameCariTransaction,
} from './movements'
export { allOrNone, getOpenCariItems, recalculateSettlements, settleAccountsOnce } from './settlement'
