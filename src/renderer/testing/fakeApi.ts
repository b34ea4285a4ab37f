import { vi } from 'vitest'
import * as requests from '../../shared/api'
import { isRequest } from '../../shared/api/contract'
import './patience'

/**
 * Takes the place of `api.ts` in tests: `vi.mock('../api', () => import('./fakeApi'))`. Each request is a mock
 * that answers nothing until a test tells it what to answer.
 */
export const api = fake(requests.api) as requests.Api
export const logger = fake(requests.logger) as requests.Logger

function fake(table: object): object {
  return Object.fromEntries(
    Object.entries(table).map(([name, entry]) => [name, isRequest(entry) ? vi.fn(async () => undefined) : fake(entry)]),
  )
}
