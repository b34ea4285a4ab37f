import fc from 'fast-check'

/** What an area brings to the tests of the whole books. It also runs in the process that is killed: no vitest here. */
export interface Area {
  /** What its users do. Whatever a step asserts must hold whenever its requests are accepted. */
  steps: Record<string, Step>
  /** The areas whose steps are mixed into this area's own run. */
  mixesWith?: string[]
  /** The tables from which nothing is ever removed, each with the condition of a record taken back for good. */
  ledgers?: Record<string, string>
  /** Enters what the books hold before the first step. */
  prepare?(): Promise<void>
  /** What must never be, each as a query for the ids of the records at fault. */
  faults?: Record<string, string>
  /** Asserts what no query can say. */
  check?(): Promise<void>
  /** The rows that its records stand on, one claim for each link. No row may have two owners. */
  owns?: { [Ledger in SharedLedger]?: Claim[] }
  /** Takes back, as its users would, all that its records have posted. The areas it stands on follow after it. */
  takeBack?(): Promise<void>
}

export const SHARED_LEDGERS = ['cash_transactions', 'cari_transactions', 'stock_movements'] as const
export type SharedLedger = (typeof SHARED_LEDGERS)[number]

export interface Claim {
  /** A query for their ids. */
  rows: string
  /** What the ledger's own screen may do to such a row. Everything else is left to the owner. */
  allows?: readonly Change[]
}

/** What says how money moved, but neither how much nor whose it is. */
export const DETAILS = ['description', 'paymentType', 'cashAccount'] as const
export type Change =
  | (typeof DETAILS)[number]
  | ('cancel' | 'amount' | 'type' | 'category' | 'account' | 'date' | 'tour' | 'property' | 'rentMonth')

export interface Step {
  values: fc.Arbitrary<object>
  take(values: object): Promise<unknown>
  weight: number
}

/** `weight` makes the steps more frequent on which the longest chains hang. */
export function step<const Values extends object>(
  values: { [Name in keyof Values]: fc.Arbitrary<Values[Name]> },
  take: (values: Values) => Promise<unknown>,
  { weight = 1 } = {},
): Step {
  return { values: fc.record(values, { noNullPrototype: true }), take, weight }
}
