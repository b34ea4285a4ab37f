/** The cash book as other modules see it. */
export {
  getCashTransactionById,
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
  updateCashTransaction,
} from './cashTransactionService'
