/** The cheque register: what was received and issued, and what each cheque's fate posts to the cash book and accounts. */
export {
  assertSettledCheckUnchanged,
  type CheckInput,
  createCheck,
  getCheckById,
  getUpcomingChecks,
  listChecks,
  updateCheck,
} from './register'
export { softDeleteCheck, updateCheckStatus } from './statusChanges'
