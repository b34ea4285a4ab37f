import { type Rule, request } from './contract'
import { isNonEmptyIntArray } from './rules'

/** What the user takes out of the books with money behind it that isn't seen there. */
const REMOVALS = [
  'check',
  'checkCancelled',
  'checkBounced',
  'tour',
  'hotel',
  'vehicle',
  'insurance',
  'visa',
  'property',
] as const
export type Removal = (typeof REMOVALS)[number]

export interface RemovedMoney {
  /** Cancelled in the cash book. */
  cashKurus: number
  /** What nobody owes any more. */
  dueKurus: number
  /** What accounts owe, or are owed, in addition. */
  reopenedKurus: number
  /** Debts that stay on accounts, because something was paid there. */
  keptKurus?: number
  /** Why the records can't go. */
  refusal?: string
}

const isRemoval: Rule<Removal> = value => REMOVALS.some(removal => removal === value)

export const removal = {
  /** What would go or come with these records. Nothing is changed yet. */
  money: request<(removal: Removal, ids: number[]) => RemovedMoney>('removal:money', isRemoval, isNonEmptyIntArray),
}
