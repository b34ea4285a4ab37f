import type { ChildProcess } from 'node:child_process'
import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { Protocol } from '../../../node_modules/playwright-core/types/protocol'

type Commands = Protocol.CommandParameters
type Answers = Protocol.CommandReturnValues
type Events = { [K in keyof Protocol.Events]: [Protocol.Events[K]] }

interface Message {
  id?: number
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
  sessionId?: string
}

interface Waiting {
  method: string
  resolve(result: unknown): void
  reject(error: Error): void
}

/** The commands and events of one target: a page, or the browser itself. */
export class Session extends EventEmitter<Events> {
  constructor(
    private readonly connection: Connection,
    private readonly id?: string,
  ) {
    super()
  }

  send<M extends keyof Commands>(method: M, params?: Commands[M]): Promise<Answers[M]> {
    return this.connection.send(method, params, this.id) as Promise<Answers[M]>
  }
}

/** Speaks the DevTools protocol over the browser's two extra pipes: JSON messages that end with a zero byte. */
export class Connection extends EventEmitter<{ closed: [] }> {
  readonly browser = new Session(this)
  private readonly sessions = new Map<string, Session>()
  private readonly waiting = new Map<number, Waiting>()
  private readonly output: Writable
  private lastId = 0
  private open = true

  constructor(process: ChildProcess) {
    super()
    this.output = process.stdio[3] as Writable
    const input = process.stdio[4] as Readable
    input.on(
      'data',
      splitMessages(text => this.receive(JSON.parse(text))),
    )
    for (const stream of [input, this.output]) stream.on('error', () => this.end())
    input.on('close', () => this.end())
    process.on('error', () => this.end())
  }

  get isOpen(): boolean {
    return this.open
  }

  session(id: string): Session {
    const known = this.sessions.get(id)
    if (known) return known
    const session = new Session(this, id)
    this.sessions.set(id, session)
    return session
  }

  send(method: string, params: unknown, sessionId?: string): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (!this.open) return reject(new Error(`${method}: the browser has gone`))
      const id = ++this.lastId
      this.waiting.set(id, { method, resolve, reject })
      this.output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    })
  }

  private receive(message: Message): void {
    if (message.id !== undefined) {
      const request = this.waiting.get(message.id)
      this.waiting.delete(message.id)
      if (message.error) request?.reject(new Error(`${request.method}: ${message.error.message}`))
      else request?.resolve(message.result)
      return
    }
    const session = message.sessionId ? this.session(message.sessionId) : this.browser
    session.emit(message.method as keyof Events, message.params as never)
    if (message.method === 'Target.detachedFromTarget') {
      this.sessions.delete((message.params as Protocol.Events['Target.detachedFromTarget']).sessionId)
    }
  }

  private end(): void {
    if (!this.open) return
    this.open = false
    for (const request of this.waiting.values()) request.reject(new Error(`${request.method}: the browser has gone`))
    this.waiting.clear()
    this.emit('closed')
  }
}

/** Large answers arrive in many chunks; they are joined once, when their end is there. */
function splitMessages(onMessage: (text: string) => void): (chunk: Buffer) => void {
  let parts: Buffer[] = []
  return chunk => {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      parts.push(chunk.subarray(start, end))
      const text = Buffer.concat(parts).toString('utf8')
      parts = []
      start = end + 1
      onMessage(text)
    }
    if (start < chunk.length) parts.push(chunk.subarray(start))
  }
}
