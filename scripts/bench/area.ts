import type { Rows } from './rows'
import type { Stopwatch } from './stopwatch'

/** What an area adds to the bench. It lies in `areas/<name>.ts`, with further files in `areas/<name>/`. */
export interface BenchArea {
  /** Areas whose rows it builds on or reads; they stand before it in `AREAS`. The base company is always there. */
  needs?: string[]
  /** Adds its ten years to the company, inside one transaction. */
  fill?(rows: Rows): void
  measure(bench: Stopwatch): Promise<void>
}
