/** The cash book as other modules see it. */

export { getCashBalance, getDailyCashSummary, getMonthlyCashSummary } from './cashQueryService'
export {
  bulkCancelCashTransactions,
  cancelCashTransaction,
  createCariLinkedCashTransaction,
  createCashTransaction,
  linkToCariTransaction,
  renameCashTransaction,
  updateCashTransaction,
} from './cashTransactionService'
export {
  type CashLink,
  getCashTransactionById,
  listCashPage,
  listCashTransactions,
  listCashTransactionsByRef,
  listRecentCashTransactions,
} from './lists'
