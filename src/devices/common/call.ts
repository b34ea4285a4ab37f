import type { Refusal, WebTextKey } from '../../shared/api/lan/protocol'
import { sessionLost } from './page'
import { request } from './request'
import type { RequestIds } from './requestIds'
import { t } from './texts'

export interface CallOptions {
  /** Makes it a POST. */
  body?: object
  /** The action whose request id goes with the body. */
  key?: string
  /** Reads of which only the latest counts. */
  series?: ReadSeries
  /** For the reload after a success: its failure must not look as if the action had failed. */
  isQuiet?: boolean
  /** Answers true to have no error text shown. */
  onRefusal?(status: number, refusal: Partial<Refusal>): boolean
}

export type Reload = Pick<CallOptions, 'isQuiet'>

/** Answers come in any order, and a late one must not undo a newer one. */
export class ReadSeries {
  awaited: object | null = null

  supersede(): void {
    this.awaited = null
  }
}

interface Caller {
  requestIds: RequestIds
  errorTexts: Partial<Record<string, WebTextKey>>
  /** Answers the way to take it back. */
  showError(text: string): () => void
}

/** A call answers its data, or null once it has told the user why there is none. */
export function createCall({ requestIds, errorTexts, showError }: Caller) {
  /** Of a read that had no answer. What became of an action stays unread until the user goes on. */
  let takeBackOffline = () => {}

  return async function call<Data>(path: string, options: CallOptions = {}): Promise<Data | null> {
    const { body, key, series, isQuiet, onRefusal } = options
    const sentAt = Date.now()
    const pending = request<Data>(path, key ? { ...body, request_id: requestIds.requestIdFor(key) } : body)
    if (series) series.awaited = pending
    const answer = await pending
    if (answer) takeBackOffline()
    if (series && series.awaited !== pending) return null
    series?.supersede()

    if (!answer) {
      if (key) requestIds.noteUnanswered(key, sentAt)
      if (isQuiet) return null
      const takeBack = showError(t('conn_offline'))
      if (!body && !key) takeBackOffline = takeBack
      return null
    }
    // This says nothing about an earlier attempt, so the id stays for the one after the PIN.
    if (answer.status === 401) {
      sessionLost()
      return null
    }
    if (key) requestIds.releaseRequestId(key)
    if (answer.isOk) return answer.data
    const { error = '', product_name: name } = answer.data
    if (!onRefusal?.(answer.status, answer.data) && !isQuiet) showError(t(errorTexts[error] ?? 'err_generic', { name }))
    return null
  }
}
