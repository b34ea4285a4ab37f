import { useCallback, useEffect, useRef, useState } from 'react'
import { type TextKey, t } from '../i18n'
import { useNow } from '../utils/outdated'
import { userErrorMessage } from '../utils/userErrorMessage'
import { useLatest } from './useLatest'

export interface LoadedRequest<Data> {
  /** The newest answer; it stays while the next one is on its way. */
  data: Data | undefined
  /** Why the last attempt failed, for a `MessageLine`. */
  error: string
  isLoading: boolean
  reload: () => void
}

export interface ChangeableRequest<Data> extends LoadedRequest<Data> {
  /** Shows what an action answered; older answers that are still on their way are dropped. */
  setData: (data: Data) => void
  /**
   * Asks again unseen: it shows no busy mark and no failure, and an answer that says nothing new draws nothing. One that
   * is no longer wanted, or that another question or answer has overtaken, is dropped.
   */
  refresh: (isWanted?: () => boolean) => Promise<void>
}

/**
 * Asks the core when the component appears and whenever an argument changes:
 * `const accounts = useRequest(api.cari.list, [filters], 'cari.load_error')`.
 * Arguments are compared by content. With `null` in place of the arguments nothing is asked yet. What stays open follows
 * the books into a new day, unless it is to show what was found at one moment.
 */
export function useRequest<Args extends unknown[], Data>(
  request: (...args: Args) => Promise<Data>,
  args: Args | null,
  failureText: TextKey,
  { isOfOneMoment = false } = {},
): ChangeableRequest<Data> {
  const [state, setState] = useState<Omit<LoadedRequest<Data>, 'reload'>>({
    data: undefined,
    error: '',
    isLoading: args !== null,
  })
  const latest = useLatest({ request, args, failureText, state })
  const newestTurn = useRef(0)

  const reload = useCallback(() => {
    const { request, args, failureText } = latest.current
    // An answer counts only while no newer question has been asked.
    const turn = ++newestTurn.current
    const settle = (change: Partial<LoadedRequest<Data>>) => {
      if (turn === newestTurn.current) setState(state => ({ ...state, ...change, isLoading: false }))
    }
    if (args === null) return settle({ data: undefined, error: '' })
    setState(state => (state.isLoading ? state : { ...state, isLoading: true }))
    request(...args).then(
      data => settle({ data, error: '' }),
      error => settle({ error: userErrorMessage(error, t(failureText)) }),
    )
  }, [latest])

  const question = JSON.stringify(args)
  useEffect(() => {
    reload()
    return () => {
      newestTurn.current++
    }
  }, [question, reload])

  const setData = useCallback((data: Data) => {
    newestTurn.current++
    setState({ data, error: '', isLoading: false })
  }, [])
  const refresh = useCallback(
    async (isWanted: () => boolean = () => true) => {
      const { request, args, state } = latest.current
      if (args === null || state.isLoading) return
      const turn = newestTurn.current
      try {
        const data = await request(...args)
        const { error, data: shown } = latest.current.state
        const isNews = error !== '' || JSON.stringify(data) !== JSON.stringify(shown)
        if (isNews && turn === newestTurn.current && isWanted()) setData(data)
      } catch {
        // What is on the screen stays until somebody asks.
      }
    },
    [latest, setData],
  )

  const now = useNow()
  useEffect(() => {
    if (!isOfOneMoment) void refresh()
  }, [now, isOfOneMoment, refresh])

  return { ...state, reload, setData, refresh }
}
