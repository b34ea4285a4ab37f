import { PackedAnswer } from '../../desktop/page/pieces'
import { dataFolder, logFolder } from '../../desktop/paths'
import { getLanguage } from '../i18n'
import { getChosenFiles } from '../ipc/importTokenStore'
import { removeUnfinishedExports } from '../services/workbook/exportFolder'
import { type Job, type Outcome, Reader } from './reader'

/** Enough that a list need not wait behind a report and two exports. One more is for urgent readings. */
const MAX_READERS = 4
/** From then on a reading is taken to last, and another reader is made ready beside it. */
const LASTING_MS = 500
const IDLE_MS = 60_000

interface Order {
  job: Job
  isUrgent: boolean
  resolve(outcome: Outcome): void
  reject(error: unknown): void
}

/** The reader processes, and the readings that wait for one. */
class Readers {
  private readonly starting = new Set<Reader>()
  private readonly busy = new Set<Reader>()
  /** With the timers that end them; the one that worked last stands last. */
  private readonly idle = new Map<Reader, NodeJS.Timeout>()
  /** From its first reading to its end a reader keeps the data file open. */
  private readonly withFile = new Set<Reader>()
  private readonly waiting: Order[] = []
  private readonly endedByPause = new WeakSet<Reader>()
  private pauses = 0

  async readForPage(channel: string, args: unknown[], { isUrgent = false } = {}): Promise<unknown> {
    return new PackedAnswer((await this.read({ channel, args, isForPage: true }, isUrgent)).pieces)
  }

  async readForCore(channel: string, args: unknown[]): Promise<unknown> {
    return (await this.read({ channel, args, isForPage: false })).answer
  }

  /** A start takes longer than most readings, so one reader always stands ready. */
  keepOneReady(): void {
    if (this.all.length === this.busy.size && this.busy.size <= MAX_READERS) void this.start()
  }

  /** Runs `work` while no reader has the data file open. Readings under way begin again after it; new ones wait. */
  async pauseFor<T>(work: () => T): Promise<Awaited<T>> {
    this.pauses++
    try {
      for (const reader of this.withFile) this.endedByPause.add(reader)
      await Promise.all([...this.withFile].map(reader => reader.end()))
      return await work()
    } finally {
      this.pauses--
      this.handOut()
    }
  }

  /** For the program's end, which waits for nothing. Readings that have not begun are forgotten. */
  endAll(): void {
    this.waiting.length = 0
    for (const reader of this.all) void reader.end()
    for (const reader of this.busy) removeUnfinishedExports(reader.pid)
  }

  private get all(): Reader[] {
    return [...this.starting, ...this.busy, ...this.idle.keys()]
  }

  private read(reading: Pick<Job, 'channel' | 'args' | 'isForPage'>, isUrgent = false): Promise<Outcome> {
    const job = {
      ...reading,
      language: getLanguage(),
      dataFolder: dataFolder(),
      logFolder: logFolder(),
      chosenFiles: getChosenFiles(),
    }
    return new Promise((resolve, reject) => {
      this.waiting[isUrgent ? 'unshift' : 'push']({ job, isUrgent, resolve, reject })
      this.handOut()
    })
  }

  /** A reading takes whichever reader is free first: one that finishes, or one that was started for it. */
  private handOut(): void {
    if (this.pauses > 0) return
    const room = () => (this.waiting[0]?.isUrgent ? MAX_READERS + 1 : MAX_READERS)
    for (const reader of [...this.idle.keys()].reverse()) {
      if (!reader.isAlive) this.takeFromIdle(reader)
      else if (this.waiting.length > 0 && this.busy.size < room()) void this.work(reader, this.waiting.shift()!)
    }
    if (this.waiting.length > this.starting.size && this.all.length < room()) void this.start()
  }

  private async start(): Promise<void> {
    let reader: Reader | undefined
    try {
      reader = new Reader()
      this.starting.add(reader)
      void reader.ended.then(() => this.withFile.delete(reader!))
      await reader.whenReady()
      this.rest(reader, { hasWorked: false })
    } catch (error) {
      // Each failed start fails a reading, or they would be tried for ever.
      this.waiting.shift()?.reject(error)
    }
    if (reader) this.starting.delete(reader)
    this.handOut()
  }

  private async work(reader: Reader, order: Order): Promise<void> {
    this.takeFromIdle(reader)
    this.busy.add(reader)
    this.withFile.add(reader)
    const lasting = setTimeout(() => reader.isAlive && this.keepOneReady(), LASTING_MS)
    try {
      order.resolve(await reader.read(order.job))
    } catch (error) {
      if (!reader.isAlive) removeUnfinishedExports(reader.pid)
      if (this.endedByPause.has(reader)) this.waiting.unshift(order)
      else order.reject(error)
    }
    clearTimeout(lasting)
    this.busy.delete(reader)
    this.rest(reader, { hasWorked: true })
    this.handOut()
  }

  /** Only its end gives back the memory of a large report, and the data file; a fresh one takes its place. */
  private rest(reader: Reader, { hasWorked }: { hasWorked: boolean }): void {
    const retire = () => {
      if (!hasWorked && this.all.length === 1) return
      this.takeFromIdle(reader)
      void reader.end()
      this.keepOneReady()
    }
    this.idle.set(reader, setTimeout(retire, IDLE_MS).unref())
  }

  private takeFromIdle(reader: Reader): void {
    clearTimeout(this.idle.get(reader))
    this.idle.delete(reader)
  }
}

export const readers = new Readers()
