/** A check on one argument. T is the widest type it lets through; an argument's own type must fit into it. */
export type Rule<T> = ((value: unknown) => boolean) & {
  readonly lets?: (value: T) => void
  /** For an argument that has a default: what is checked and passed on in place of what was sent. */
  readonly fill?: (sent: unknown) => unknown
}

/** The argument must be a record whose named fields pass their checks; other fields are left to the service. */
export interface FieldRule<T> {
  fields: { [K in keyof T]?: Rule<T[K]> }
}

// biome-ignore lint/suspicious/noExplicitAny: only `any` accepts functions of every signature
type AnyFunction = (...args: any[]) => unknown
type RulesFor<Args extends unknown[]> = { [I in keyof Args]: Rule<Args[I]> | FieldRule<Args[I]> }

export interface Request<F extends AnyFunction = AnyFunction> {
  readonly channel: string
  readonly rules: readonly (Rule<never> | FieldRule<Record<string, never>>)[]
  /** Its arguments are secrets, so no message may quote them. */
  readonly isSecret?: boolean
  readonly signature?: F
}

/** Names a request once, with its signature and one rule for each argument. */
export function request<F extends AnyFunction>(
  channel: string,
  ...rules: RulesFor<Required<Parameters<F>>>
): Request<F> {
  return { channel, rules: rules as unknown as Request<F>['rules'] }
}

export function secretRequest<F extends AnyFunction>(
  channel: string,
  ...rules: RulesFor<Required<Parameters<F>>>
): Request<F> {
  return { ...request<F>(channel, ...rules), isSecret: true }
}

export function isRequest(entry: object): entry is Request {
  return 'channel' in entry
}

/** The answer of a request that has nothing to tell but that it did what it was asked. */
export interface Done {
  success: true
}
export interface DoneMany extends Done {
  count: number
}

/** Local days, both included; a missing end leaves it open. */
export interface DateRange {
  date_from?: string | null
  date_to?: string | null
}

/** What every ledger row says of its own life. It is never removed. */
export interface LedgerRow {
  is_cancelled: 0 | 1
  cancelled_at: string | null
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

/** The part of a long list that a screen shows. */
export interface ListPart {
  offset: number
  limit: number
  isOldestFirst: boolean
}
export interface ListPage<Row> {
  rows: Row[]
  /** How many rows match on all pages. */
  total: number
}

/** What the page calls. */
export type Calls<Table> = {
  [K in keyof Table]: Table[K] extends Request<infer F>
    ? (...args: Parameters<F>) => Promise<Awaited<ReturnType<F>>>
    : Calls<Table[K]>
}

/** What the core must provide; a missing or wrong handler does not compile. */
export type Handlers<Table> = {
  [K in keyof Table]: Table[K] extends Request<infer F>
    ? (...args: Parameters<F>) => ReturnType<F> | Promise<Awaited<ReturnType<F>>>
    : Handlers<Table[K]>
}
