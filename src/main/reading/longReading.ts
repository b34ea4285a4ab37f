import { readers } from './readers'

/**
 * A report, a workbook or a list that grows with the years is read by another process, on a read-only snapshot, and
 * its answer reaches the page in pieces. The service knows nothing of it; in tests, `ask` runs it in place.
 *
 * A reader finds its work by running `registerRequests` itself, so registering and importing must start nothing. Of the
 * core's variables it gets only the language and the chosen files, so an import's preview can be a reading too. It keeps
 * the data file open between readings: whatever moves the file runs inside `readers.pauseFor`. A reader that dies fails
 * its request alone.
 */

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
 * goes on answering. `read` may write files, but no rows; it can show no box and print nothing. What needs the core
 * belongs in `finish`, which gets the answer of `read` and gives that of the request.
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
