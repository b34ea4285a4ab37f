import assert from 'node:assert/strict'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { desktop } from '../../desktop'
import type { RequestHandler } from '../../desktop/types'
import { statement } from '../database/db'
import { READINGS } from '../reading/longReading'
import { readers } from '../reading/readers'
import { configureNavigationPolicy } from '../security/navigationPolicy'

/** Stands in for the window: registered requests can be sent as its page, or another one, would send them. */

const INDEX_PATH = path.resolve('/program/index.html')
const handlers = new Map<string, RequestHandler>()

configureNavigationPolicy({ isDev: false, devOrigin: '', indexPath: INDEX_PATH })
desktop.handle = (channel, handler) => void handlers.set(channel, handler)
readers.readForPage = readInPlace
readers.readForCore = readInPlace

export function ask(request: { channel: string }, ...args: unknown[]): Promise<unknown> {
  return askFrom(pathToFileURL(INDEX_PATH).href, request, ...args)
}

export async function askFrom(url: string, { channel }: { channel: string }, ...args: unknown[]): Promise<unknown> {
  return handlers.get(channel)!({ url }, ...args)
}

/**
 * A test's clock and mocks would not reach a reader process. As there, a long reading fails if it writes a row.
 * Counted, since switching the connection to reading only would have every statement prepared anew.
 */
async function readInPlace(channel: string, args: unknown[]): Promise<unknown> {
  const countWrites = () => statement<{ rows: number }>('SELECT total_changes() AS rows').get()!.rows
  const writesBefore = countWrites()
  const answer = READINGS.get(channel)!(...args)
  assert.equal(countWrites(), writesBefore, `${channel} is a long reading, but has written`)
  return answer
}
