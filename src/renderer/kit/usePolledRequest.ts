import { useEffect } from 'react'
import type { TextKey } from '../i18n'
import { useLatest } from './useLatest'
import { type ChangeableRequest, useRequest } from './useRequest'

interface Polling {
  everyMs: number
  /** While one of the screen's own actions runs, no turn is taken and no answer shown. */
  isBusy?: boolean
}

/** `useRequest` for what others change meanwhile: it also asks again by itself while the page is in sight. */
export function usePolledRequest<Args extends unknown[], Data>(
  request: (...args: Args) => Promise<Data>,
  args: Args | null,
  failureText: TextKey,
  { everyMs, isBusy = false }: Polling,
): ChangeableRequest<Data> {
  const loaded = useRequest(request, args, failureText)
  const { refresh } = loaded
  const isBusyNow = useLatest(isBusy)

  useEffect(() => {
    let isAsking = false
    const poll = async () => {
      if (isAsking || document.hidden || isBusyNow.current) return
      isAsking = true
      await refresh(() => !isBusyNow.current)
      isAsking = false
    }
    const timer = setInterval(poll, everyMs)
    return () => clearInterval(timer)
  }, [everyMs, isBusyNow, refresh])

  return loaded
}
