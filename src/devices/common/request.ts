import type { Refusal } from '../../shared/api/lan/protocol'

/** On a Wi-Fi that has gone, the browser itself would wait for minutes. */
const TIME_LIMIT_MS = 10_000

export type Answer<Data> =
  { isOk: true; status: number; data: Data } | { isOk: false; status: number; data: Partial<Refusal> }

/**
 * A GET, or with a body a POST. Null is a network failure: no answer in time, or a success that broke off. The server
 * may then have done what it was asked, or not.
 */
export async function request<Data>(path: string, body?: object): Promise<Answer<Data> | null> {
  const timeLimit = new AbortController()
  const timer = setTimeout(() => timeLimit.abort(), TIME_LIMIT_MS)
  try {
    const response = await fetch(path, {
      credentials: 'same-origin',
      signal: timeLimit.signal,
      ...(body && { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }),
    })
    const { ok, status } = response
    if (ok) return { isOk: true, status, data: await response.json() }
    return { isOk: false, status, data: (await response.json().catch(() => null)) ?? {} }
  } catch {
    return null
  } finally {
    clearTimeout(timer)
  }
}
