import { useCallback, useEffect, useRef, useState } from 'react'
import { type TextKey, t } from '../i18n'
import { userErrorMessage } from '../utils/userErrorMessage'
import { takeLostFocus } from './focus'
import { useLatest } from './useLatest'
import type { LoadedRequest } from './useRequest'

export interface ActionState {
  /**
   * Runs one action at a time: a second click while one is busy does nothing. A text that the action answers becomes
   * the message, a failure becomes the error. Tells whether the action succeeded.
   */
  run: (action: () => Promise<unknown>, failureText: TextKey) => Promise<boolean>
  isBusy: boolean
  error: string
  setError: (error: string) => void
  message: string
  setMessage: (message: string) => void
  /** Takes back both lines: what they say is no longer about what the screen shows. */
  clear: () => void
}

/**
 * What a screen's buttons do, with the one error line and the one message line under which they report. `onDone`
 * follows every success, and the next load of the `list` empties the error line: `useAction(accounts.reload, accounts)`.
 */
export function useAction(onDone?: () => void, list?: Pick<LoadedRequest<unknown>, 'data' | 'isLoading'>): ActionState {
  const [isBusy, setIsBusy] = useState(false)
  const [error, setError] = useState('')
  const [message, setMessage] = useState('')
  const isRunning = useRef(false)
  const afterwards = useLatest(onDone)
  const focusedBefore = useRef<Element | null>(null)

  // A button that is disabled while busy loses the focus; the keyboard goes on from where it was.
  useEffect(() => {
    if (!isBusy) takeLostFocus(focusedBefore.current as HTMLElement | null)
  }, [isBusy])

  // What is refused while a load is under way must outlive its answer, or nobody would read it.
  const isLoading = list?.isLoading
  const wasLoading = useRef(isLoading)
  useEffect(() => {
    if (isLoading || !wasLoading.current) setError('')
    wasLoading.current = isLoading
  }, [isLoading, list?.data])

  const clear = useCallback(() => {
    setError('')
    setMessage('')
  }, [])
  const run = useCallback(
    async (action: () => Promise<unknown>, failureText: TextKey) => {
      if (isRunning.current) return false
      isRunning.current = true
      focusedBefore.current = document.activeElement
      setIsBusy(true)
      clear()
      try {
        const answer = await action()
        afterwards.current?.()
        if (typeof answer === 'string') setMessage(answer)
        return true
      } catch (failure) {
        setError(userErrorMessage(failure, t(failureText)))
        return false
      } finally {
        isRunning.current = false
        setIsBusy(false)
      }
    },
    [clear, afterwards],
  )

  return { run, isBusy, error, setError, message, setMessage, clear }
}
