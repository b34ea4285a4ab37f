import { afterEach, describe, expect, it, vi } from 'vitest'
import { onceLetGo, onceLetGoSync } from './heldFile'

afterEach(() => vi.restoreAllMocks())

describe.each([
  ['while others are served', onceLetGo],
  ['while the program stands still', async (step: () => string) => onceLetGoSync(step)],
])('a file that is refused twice, tried again %s,', (_, tryAgain) => {
  it.each([
    ['win32', 'EBUSY', 'moved'],
    ['win32', 'ENOENT', 'ENOENT'],
    ['linux', 'EBUSY', 'EBUSY'],
  ])('on %s with %s ends as %s', async (platform, code, outcome) => {
    vi.spyOn(process, 'platform', 'get').mockReturnValue(platform as NodeJS.Platform)
    const answers = [code, code, 'moved']
    const move = () => {
      const answer = answers.shift()!
      if (answer === 'moved') return answer
      throw Object.assign(new Error(answer), { code: answer })
    }
    expect(await tryAgain(move).catch((error: Error) => error.message)).toBe(outcome)
  })
})
