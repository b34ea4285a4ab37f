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
  return [
    view,
    {
      showList: () => setView({ name: 'list' }),
      showForm: id => setView({ name: 'form', id }),
      showDetail: id => setView({ name: 'detail', id }),
    },
  ]
}
