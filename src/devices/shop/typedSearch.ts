import { ReadSeries } from '../common/call'

const SEARCH_DEBOUNCE_MS = 250

/** The searches of one field: each waits for a pause in the typing, and only the latest counts. */
export class TypedSearch extends ReadSeries {
  private timer: number | undefined

  afterPause(search: () => void): void {
    this.timer = window.setTimeout(search, SEARCH_DEBOUNCE_MS)
  }

  /** Both the one that waits and the one under way. */
  drop(): void {
    clearTimeout(this.timer)
    this.supersede()
  }
}
