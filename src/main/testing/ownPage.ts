import { pathToFileURL } from 'node:url'
import { vi } from 'vitest'
import { desktop } from '../../desktop'
import type { RequestHandler } from '../../desktop/types'
import { configureNavigationPolicy } from '../security/navigationPolicy'

/** Stands in for the window: registered requests can be sent as its page, or another one, would send them. */

const INDEX_PATH = '/program/index.html'
const handlers = new Map<string, RequestHandler>()

configureNavigationPolicy({ isDev: false, devOrigin: '', indexPath: INDEX_PATH })
vi.spyOn(desktop, 'handle').mockImplementation((channel, handler) => void handlers.set(channel, handler))

export function ask(request: { channel: string }, ...args: unknown[]): Promise<unknown> {
  return askFrom(pathToFileURL(INDEX_PATH).href, request, ...args)
}

export async function askFrom(url: string, { channel }: { channel: string }, ...args: unknown[]): Promise<unknown> {
  return handlers.get(channel)!({ url }, ...args)
}
