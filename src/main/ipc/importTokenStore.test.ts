import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { t } from '../i18n'
import { createToken, deleteToken, resolveToken } from './importTokenStore'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a token serves previews and the import after them, until it is used up or ten minutes old', () => {
  const refused = t('errSystem.import_token_invalid')
  const token = createToken('/data/a.xlsx')
  expect(token).toMatch(/^[\da-f]{64}$/)
  vi.advanceTimersByTime(10 * 60_000)
  expect([resolveToken(token), resolveToken(token)]).toEqual(['/data/a.xlsx', '/data/a.xlsx'])
  vi.advanceTimersByTime(1)
  expect(() => resolveToken(token)).toThrow(refused)

  const used = createToken('/data/b.xlsx')
  deleteToken(used)
  expect(() => resolveToken(used)).toThrow(refused)
  expect(() => resolveToken(undefined)).toThrow(refused)
})
