const SEEN_LIMIT = 500

const answers = new Map<string, unknown>()

/** A double click sends a request twice under one id: the second gets the first's answer. A refusal is not kept. */
export function onceFor<Answer>(scope: 'create' | 'payment', requestId: unknown, work: () => Answer): Answer {
  if (typeof requestId !== 'string' || requestId === '') return work()
  const key = `${scope}:${requestId}`
  if (!answers.has(key)) {
    answers.set(key, work())
    if (answers.size > SEEN_LIMIT) answers.delete(answers.keys().next().value!)
  }
  return answers.get(key) as Answer
}
