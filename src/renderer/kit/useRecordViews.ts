import { useState } from 'react'

type View = { name: 'list' } | { name: 'form'; id?: number } | { name: 'detail'; id: number }

export interface RecordViews {
  showList: () => void
  /** Without an id, for a new record. */
  showForm: (id?: number) => void
  showDetail: (id: number) => void
}

/** Which of its three views a page or a tab shows, and the ways from one to another. */
export function useRecordViews(): [View, RecordViews] {
  const [view, setView] = useState<View>({ name: 'list' })
  // An answer that arrives after its view was left leads nowhere.
  const show = (next: View) => setView(now => (now === view ? next : now))
  return [
    view,
    {
      showList: () => show({ name: 'list' }),
      showForm: id => show({ name: 'form', id }),
      showDetail: id => show({ name: 'detail', id }),
    },
  ]
}
