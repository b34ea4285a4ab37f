import { type ChildProcess, fork } from 'node:child_process'
import { on } from 'node:events'
import type { Piece } from '../../desktop/page/pieces'
import { t } from '../i18n'
import type { ChosenFiles } from '../ipc/importTokenStore'
import { log } from '../utils/logService'

export interface Job {
  channel: string
  args: unknown[]
  /** An answer for the page comes in pieces; one for the core as it is. */
  isForPage: boolean
  language: string
  dataFolder: string
  logFolder: string
  chosenFiles: ChosenFiles
}

export interface Outcome {
  pieces: Piece[]
  answer?: unknown
}

/** A copied Error would lose its code, by which the core tells a refusal from a technical failure. */
type Failure = Pick<NodeJS.ErrnoException, 'message' | 'code' | 'stack'>
export type ReaderMessage = { isReady: true } | { piece: Piece } | { answer: unknown } | { failure: Failure }

/**
 * The core's end of one reader process. A thread would be as fast, but it takes the whole program with it when it runs
 * out of memory, and cannot be stopped in the middle of a query.
 */
export class Reader {
  private readonly process = startProcess()
  private readonly messages = on(this.process, 'message', { close: ['exit'] }) as AsyncIterator<[ReaderMessage]>
  readonly pid = this.process.pid
  /** Also for a process that could not be started. */
  readonly ended = new Promise<void>(resolve => {
    this.process.on('exit', () => resolve()).on('error', () => resolve())
  })

  async whenReady(): Promise<void> {
    await this.nextMessage()
  }

  /** One job at a time. */
  async read(job: Job): Promise<Outcome> {
    // Where the job cannot be sent, the process has gone, and the next message says so.
    this.process.send(job, () => {})
    const pieces: Piece[] = []
    for (;;) {
      const message = await this.nextMessage()
      if ('answer' in message) return { pieces, answer: message.answer }
      if ('failure' in message) throw Object.assign(new Error(), message.failure)
      if ('piece' in message) pieces.push(message.piece)
    }
  }

  get isAlive(): boolean {
    const { connected, killed, exitCode, signalCode } = this.process
    return connected && !killed && exitCode === null && signalCode === null
  }

  /** At once, whatever it is doing: it has nothing to save. */
  end(): Promise<void> {
    this.process.kill('SIGKILL')
    return this.ended
  }

  private async nextMessage(): Promise<ReaderMessage> {
    const { done, value } = await this.messages.next()
    if (!done) return value[0]
    const { killed, signalCode, exitCode } = this.process
    if (!killed) log.error('[reading] A reader has ended by itself:', signalCode ?? exitCode)
    throw new Error(t('errSystem.reading_interrupted'))
  }
}

function startProcess(): ChildProcess {
  const isBuilt = import.meta.url.endsWith('.js')
  return fork(new URL(isBuilt ? './readerProcess.js' : './readerProcess.ts', import.meta.url), {
    execArgv: isBuilt ? [] : ['--import', 'tsx'],
    serialization: 'advanced',
    // Nothing is written to its input; the reader watches it to learn when the core has gone.
    stdio: ['pipe', 'inherit', 'inherit', 'ipc'],
  })
}
