/** The cash book as other modules see it. */
export {
  getCashTransactionById,
  listCashPage,
  listCashTransactions,
  listCashTransactionsByRef,
  listRecentCashTransactions,
} from './cash/lists'
export { getCashBalance, getDailyCashSummary, getMonthlyCashSummary } from './cashQueryService'
export {
  bulkCancelCashTransactions,
  cancelCashTransaction,
  createCariLinkedCashTransaction,
  createCashTransaction,
  linkToCariTransaction,
  updateCashTransaction,
} from './cashTransactionService'
