import { useCallback, useEffect, useRef } from 'react'
import type { PendingTemplate } from '../../../shared/api/kasa'
import { api } from '../../api'
import { useLatest } from '../../kit/useLatest'
import { useLongPause } from '../../kit/useLongPause'
import { todayStr } from '../../utils/dates'
import { isAnythingHalfTyped } from '../../windowEvents'

export interface Due {
  /** The day on which they were due; the question may be answered days later. */
  today: string
  templates: readonly PendingTemplate[]
}

export const NOTHING_DUE: Due = { today: '', templates: [] }

/** Nobody asked for this question, so nobody needs to hear that it failed. */
export async function loadDue(): Promise<Due> {
  return { today: todayStr(), templates: await api.kasa.recurring.pending().catch(() => []) }
}

/**
 * Hands over what is due at the start, and what falls due in a program that is never closed: each month once, in a long
 * pause in which nothing is half typed.
 */
export function useNewlyDue(offer: (due: Due) => void): void {
  const latestOffer = useLatest(offer)
  const offeredMonths = useRef(new Map<number, string>())
  const waiting = useRef(NOTHING_DUE)

  const look = useCallback(async () => {
    const due = await loadDue()
    const news = due.templates.filter(template => offeredMonths.current.get(template.id) !== newestMonth(template))
    // Once it is over, a template's first month is never due again, so it waits until it can be offered.
    const isAnyOver = waiting.current.templates.some(({ id }) => !news.some(template => template.id === id))
    if (!isAnyOver) waiting.current = { ...due, templates: news }
  }, [])
  const handOver = useCallback(() => {
    const due = waiting.current
    if (due.templates.length === 0) return
    waiting.current = NOTHING_DUE
    for (const template of due.templates) offeredMonths.current.set(template.id, newestMonth(template))
    latestOffer.current(due)
  }, [latestOffer])

  useEffect(() => void look().then(handOver), [look, handOver])
  useLongPause(async () => {
    await look()
    if (!isAnythingHalfTyped()) handOver()
  })
}

function newestMonth({ due_months }: PendingTemplate): string {
  return due_months.at(-1)!.month
}
