import { replacementCount } from '../../database/heldRequests'
import { CodedRefusal } from './refusal'
import { BadRequest } from './server/http'
import type { JsonBody } from './server/routes'

/** A device that has lost an answer asks again under the same request id, and gets the first answer once more. */

const REQUEST_ID = /^[A-Za-z0-9_-]{8,64}$/

export interface Reply {
  status: number
  body: object
}

interface ReplayCache<Value> {
  get(key: string): Value | null
  /** Keeps successes only, so that a request that failed can be tried again. */
  set(key: string, value: Value | null | undefined): void
  clear(): void
}

export function createReplayCache<Value extends { status: number }>({
  ttlMs = 60_000,
  max = 500,
} = {}): ReplayCache<Value> {
  const entries = new Map<string, { storedAt: number; value: Value }>()

  function dropIfExpired(key: string): void {
    const entry = entries.get(key)
    if (entry && Date.now() - entry.storedAt > ttlMs) entries.delete(key)
  }

  return {
    get(key) {
      dropIfExpired(key)
      return entries.get(key)?.value ?? null
    },
    set(key, value) {
      if (!value || value.status < 200 || value.status >= 300) return
      entries.set(key, { storedAt: Date.now(), value })
      for (const stored of entries.keys()) dropIfExpired(stored)
      while (entries.size > max) entries.delete(entries.keys().next().value!)
    },
    clear: () => entries.clear(),
  }
}

/**
 * Each guard has a cache of its own. With a code for `mismatch`, a known id that comes with another body is refused.
 * `work` is synchronous, so no twin of a request can slip in between the lookup and the storing.
 */
export function createReplayGuard<Code extends string>(codes: { invalidId: Code; mismatch?: Code }) {
  const cache = createReplayCache<Reply & { digest: string }>()

  return function withReplay(path: string, { request_id, ...fields }: JsonBody, work: () => Reply): Reply {
    if (request_id === undefined) return work()
    if (typeof request_id !== 'string' || !REQUEST_ID.test(request_id)) throw new CodedRefusal(codes.invalidId)
    const key = `${replacementCount()}|${path}|${request_id}`
    const digest = codes.mismatch ? digestOf(fields) : ''
    const first = cache.get(key)
    if (first && codes.mismatch && first.digest !== digest) throw new CodedRefusal(codes.mismatch)
    if (first) return first
    const reply = work()
    cache.set(key, { ...reply, digest })
    return reply
  }
}

function digestOf(fields: JsonBody): string {
  try {
    return JSON.stringify(fields)
  } catch {
    // Lists within lists, thousands deep. They could be read, but not be written again.
    throw new BadRequest(400)
  }
}
