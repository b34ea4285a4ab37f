import type { Session } from '../browser/connection'

const PING_MS = 5_000
const FROZEN_AFTER_MS = 5_000

interface HealthReports {
  unresponsive(): void
  responsive(): void
  crashed(): void
}

/** Notices a page that has stopped to answer, and one whose process has gone. */
export function watchHealth(page: Session, reports: HealthReports): void {
  let frozen = false
  const pings = setInterval(ping, PING_MS).unref()
  page.on('Inspector.targetCrashed', () => {
    clearInterval(pings)
    reports.crashed()
  })
  page.send('Inspector.enable').catch(() => {})

  async function ping(): Promise<void> {
    const patience = setTimeout(() => {
      if (frozen) return
      frozen = true
      reports.unresponsive()
    }, FROZEN_AFTER_MS)
    try {
      await page.send('Runtime.evaluate', { expression: '1' })
      if (frozen) reports.responsive()
      frozen = false
    } catch {
      // The page has been replaced or the window closed.
      clearInterval(pings)
    } finally {
      clearTimeout(patience)
    }
  }
}
