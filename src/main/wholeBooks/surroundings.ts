import fc from 'fast-check'
import { vi } from 'vitest'
import { type Area, step } from './area'
import { page } from './page'

/** What changes around the books. The clock starts at the same moment in every run, so that a seed repeats it. */
export const surroundings: Area = {
  async prepare() {
    vi.setSystemTime(new Date(2025, 10, 28, 9))
    await page.app.setLanguage('tr')
  },

  steps: {
    switchLanguage: step({ language: fc.constantFrom('tr', 'en') }, ({ language }) => page.app.setLanguage(language)),
    wait: step({ hours: fc.constantFrom(1, 14, 24, 3 * 24, 31 * 24) }, async ({ hours }) => passTime(hours * 3600)),
    /** Each step takes a second, so the next ones fall on both sides of midnight. The second month ends the year. */
    reachMonthEnd: step({ secondsLeft: fc.integer({ min: 1, max: 8 }) }, async ({ secondsLeft }) => {
      const now = new Date()
      const midnight = new Date(now.getFullYear(), now.getMonth() + 1, 1)
      vi.setSystemTime(Math.max(now.getTime(), midnight.getTime() - secondsLeft * 1000))
    }),
  },
}

export function passTime(seconds: number): void {
  vi.setSystemTime(Date.now() + seconds * 1000)
}
