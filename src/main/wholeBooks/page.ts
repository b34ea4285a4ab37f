import assert from 'node:assert/strict'
import { type Api, api } from '../../shared/api'
import { isRequest, type Request } from '../../shared/api/contract'
import { registerRequests } from '../ipc/registerRequests'
import { ask } from '../testing/ownPage'
import { keptWrites } from './disk'

/** The program has said no, in words meant for the user. Every other failure is a fault. */
export class Refusal extends Error {}

registerRequests()

/** The page's own functions: each call passes the argument rules, the area's handler and the wording of errors. */
export const page = callsOf(api) as Api

/** Answers whether the program has accepted. */
export async function isAccepted(attempt: () => Promise<unknown>): Promise<boolean> {
  try {
    await attempt()
    return true
  } catch (error) {
    if (error instanceof Refusal) return false
    throw error
  }
}

function callsOf(table: object): object {
  return Object.fromEntries(
    Object.entries(table).map(([name, entry]) => [
      name,
      isRequest(entry) ? (...args: unknown[]) => send(entry, args) : callsOf(entry),
    ]),
  )
}

async function send(request: Request, args: unknown[]): Promise<unknown> {
  const writesBefore = keptWrites()
  try {
    return await ask(request, ...args.map(asSent))
  } catch (error) {
    if (!isMeantForUser(error)) throw error
    assert.equal(keptWrites(), writesBefore, `${request.channel} failed, but the books have changed: ${error.message}`)
    throw new Refusal(error.message, { cause: error })
  }
}

/** A field without a value does not reach the core. */
function asSent(argument: unknown): unknown {
  return typeof argument === 'object' ? JSON.parse(JSON.stringify(argument)) : argument
}

/** Not a broken argument rule, an assertion or a TypeError, nor general words with a technical cause behind them. */
function isMeantForUser(error: unknown): error is Error {
  return error instanceof Error && error.constructor === Error && !error.cause && !error.message.startsWith('[IPC]')
}
