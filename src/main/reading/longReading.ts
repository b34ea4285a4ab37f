import { readers } from './readers'

type Work = (...args: unknown[]) => unknown

/** The readings by the name of their request. A reader registers the same requests as the core, and so finds them. */
export const READINGS = new Map<string, Work>()

export class LongReading {
  constructor(
    private readonly read: Work,
    private readonly finish?: Work,
    private readonly isUrgent = false,
  ) {}

  /** What the core does for the request. */
  handlerFor(channel: string): Work {
    const { read, finish, isUrgent } = this
    READINGS.set(channel, read)
    if (!finish) return (...args) => readers.readForPage(channel, args, { isUrgent })
    return async (...args) => finish(await readers.readForCore(channel, args))
  }
}

/**
 * A handler for `handleArea` that runs in a reader process, on the books as they are when it begins, while the core
 * goes on answering. `read` may write files, but no rows; it can show no box, print nothing and sees none of the core's
 * variables. What needs the core belongs in `finish`, which gets the answer of `read` and gives that of the request.
 */
export function longReading<Args extends unknown[], Answer>(read: (...args: Args) => Answer): (...args: Args) => Answer
export function longReading<Args extends unknown[], Read, Answer>(
  read: (...args: Args) => Read,
  finish: (read: Awaited<Read>) => Answer,
): (...args: Args) => Answer
export function longReading(read: Work, finish?: Work): unknown {
  return new LongReading(read, finish)
}

/** The same for what is read while the user types: it waits behind no report, however many are under way. */
export function urgentReading<Args extends unknown[], Answer>(
  read: (...args: Args) => Answer,
): (...args: Args) => Answer
export function urgentReading(read: Work): unknown {
  return new LongReading(read, undefined, true)
}
