import { useEffect } from 'react'
import type { TextKey } from '../i18n'
import { useLatest } from './useLatest'
import { type ChangeableRequest, useRequest } from './useRequest'

interface Polling {
  everyMs: number
  /** While one of the screen's own actions runs, no turn is taken and no answer shown. */
  isBusy?: boolean
}

/**
 * `useRequest` for what others change meanwhile: it also asks again by itself while the page is in sight. Such a turn
 * shows no busy mark and no failure, and an answer that says nothing new draws nothing.
 */
export function usePolledRequest<Args extends unknown[], Data>(
  request: (...args: Args) => Promise<Data>,
  args: Args | null,
  failureText: TextKey,
  { everyMs, isBusy = false }: Polling,
): ChangeableRequest<Data> {
  const loaded = useRequest(request, args, failureText)
  const latest = useLatest({ request, args, isBusy, loaded })

  useEffect(() => {
    let isAsking = false
    const poll = async () => {
      const before = latest.current
      if (isAsking || document.hidden || before.isBusy || before.loaded.isLoading || !before.args) return
      isAsking = true
      const isStillNewest = before.loaded.watchTurn()
      try {
        const data = await before.request(...before.args)
        const { isBusy, loaded } = latest.current
        const isNews = loaded.error !== '' || JSON.stringify(data) !== JSON.stringify(loaded.data)
        if (isNews && !isBusy && isStillNewest()) loaded.setData(data)
      } catch {
        // The next turn tries again.
      } finally {
        isAsking = false
      }
    }
    const timer = setInterval(poll, everyMs)
    return () => clearInterval(timer)
  }, [everyMs, latest])

  return loaded
}
