/** The server knows an id for 60 s, and a request may be under way for 10. */
const SAFE_TO_REPEAT_MS = 50_000

interface Action {
  id: string | null
  /** When the first attempt without an answer set out. */
  unansweredSince: number | null
}

export type RequestIds = ReturnType<typeof createRequestIds>

/** An action keeps its id under its key until the server has answered, so that repeating it books nothing twice. */
export function createRequestIds(prefix: 'w' | 's') {
  const actions = new Map<string, Action>()

  function actionOf(key: string): Action {
    if (!actions.has(key)) actions.set(key, { id: null, unansweredSince: null })
    return actions.get(key)!
  }

  return {
    requestIdFor(key: string): string {
      const action = actionOf(key)
      action.id ??= newRequestId(prefix)
      return action.id
    },

    noteUnanswered(key: string, sentAt: number): void {
      actionOf(key).unansweredSince ??= sentAt
    },

    /** What the action would send has changed. It needs a new id, but what became of the old one is still unknown. */
    noteChange(key: string): void {
      actionOf(key).id = null
    },

    isUnanswered: (key: string) => (actions.get(key)?.unansweredSince ?? null) !== null,

    /** An attempt may have gone through, and the server would not take the next one for its repetition. */
    mayBookTwice(key: string): boolean {
      const { id = null, unansweredSince = null } = actions.get(key) ?? {}
      if (unansweredSince === null) return false
      // The wall clock, which goes on while a phone sleeps. It may also have been set back.
      return id === null || Math.abs(Date.now() - unansweredSince) > SAFE_TO_REPEAT_MS
    },

    releaseRequestId(key: string): void {
      actions.delete(key)
    },

    releaseAllOf(keyStart: string): void {
      for (const key of actions.keys()) if (key.startsWith(keyStart)) actions.delete(key)
    },
  }
}

function newRequestId(prefix: string): string {
  try {
    const bytes = crypto.getRandomValues(new Uint8Array(12))
    return prefix + Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
  } catch {
    return `${prefix}${Date.now()}${Math.floor(Math.random() * 1e9)}`
  }
}
