const MAX_FAILURE_ENTRIES = 1000

interface LoginLimits {
  /** Wrong PINs within one window that lock an address. */
  maxFailures: number
  /** Wrong PINs of all addresses together that lock everybody: a guest can take any number of addresses. */
  maxGlobalFailures: number
  failWindowMs: number
  lockMs: number
}

interface Failures {
  count: number
  first: number
  /** 0 while not locked. */
  lockedUntil: number
}

export type LoginLimit = ReturnType<typeof createLoginLimit>

/** Counts the wrong PINs of all roles together. */
export function createLoginLimit(limits: LoginLimits) {
  // Not the wall clock: with a day that is set back, ended locks would come back.
  const now = () => performance.now()
  /** Oldest first. */
  const byAddress = new Map<string, Failures>()
  let ofAll: Failures | undefined

  function lockRemainingMs(ip: string): number {
    return Math.max(0, Math.max(byAddress.get(ip)?.lockedUntil ?? 0, ofAll?.lockedUntil ?? 0) - now())
  }

  /** Answers how many attempts the address has left. */
  function registerFailure(ip: string): number {
    if (byAddress.size > MAX_FAILURE_ENTRIES) pruneFailures()
    ofAll = withOneMore(ofAll, limits.maxGlobalFailures)
    const own = withOneMore(byAddress.get(ip), limits.maxFailures)
    byAddress.set(ip, own)
    return Math.max(0, limits.maxFailures - own.count)
  }

  function withOneMore(failures: Failures | undefined, most: number): Failures {
    const { count, first } = failures && !isOver(failures) ? failures : { count: 0, first: now() }
    return { count: count + 1, first, lockedUntil: count + 1 >= most ? now() + limits.lockMs : 0 }
  }

  function isOver({ first, lockedUntil }: Failures): boolean {
    return lockedUntil ? lockedUntil <= now() : now() - first > limits.failWindowMs
  }

  function pruneFailures(): void {
    for (const [ip, failures] of byAddress) if (isOver(failures)) byAddress.delete(ip)
    for (const ip of byAddress.keys()) if (byAddress.size > MAX_FAILURE_ENTRIES) byAddress.delete(ip)
  }

  return { lockRemainingMs, registerFailure, forgive: (ip: string) => byAddress.delete(ip) }
}
