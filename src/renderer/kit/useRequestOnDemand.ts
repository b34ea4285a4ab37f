import { useState } from 'react'
import type { TextKey } from '../i18n'
import { type LoadedRequest, useRequest } from './useRequest'

interface RequestOnDemand<Args extends unknown[], Data> extends LoadedRequest<Data> {
  ask: (...args: Args) => void
  /** The latest question; null before the first. */
  asked: Args | null
}

/** For reports that are shown at the press of a button: like `useRequest`, but each question waits for `ask`. */
export function useRequestOnDemand<Args extends unknown[], Data>(
  request: (...args: Args) => Promise<Data>,
  failureText: TextKey,
): RequestOnDemand<Args, Data> {
  const [asked, setAsked] = useState<Args | null>(null)
  const answer = useRequest(request, asked, failureText, { isOfOneMoment: true })
  const ask = (...args: Args) => {
    // The same question again is a wish for fresh figures.
    if (JSON.stringify(args) === JSON.stringify(asked)) answer.reload()
    else setAsked(args)
  }
  return { ...answer, ask, asked }
}
