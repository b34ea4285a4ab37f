import { expect, it, vi } from 'vitest'
import { onceLetGo } from './heldFile'

it.each([
  ['win32', 'EBUSY', 'moved'],
  ['win32', 'ENOENT', 'ENOENT'],
  ['linux', 'EBUSY', 'EBUSY'],
])('on %s a file that is refused twice with %s ends as %s', (platform, code, outcome) => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue(platform as NodeJS.Platform)
  const move = vi.fn(() => 'moved')
  for (const _try of [1, 2])
    move.mockImplementationOnce(() => {
      throw Object.assign(new Error(code), { code })
    })
  const attempt = () => {
    try {
      return onceLetGo(move)
    } catch (error) {
      return (error as Error).message
    }
  }
  expect(attempt()).toBe(outcome)
})
