import { useState } from 'react'
import { TabEditor } from '../tab/TabEditor'
import { TableGrid } from './TableGrid'

/** The grid, or in its place the tab that is being worked on. */
export function Tables() {
  const [tabId, setTabId] = useState<number | null>(null)
  const [lastTable, setLastTable] = useState<string>()
  if (tabId === null) return <TableGrid focusedTable={lastTable} onSelect={setTabId} />
  return (
    <TabEditor
      tabId={tabId}
      onBack={table => {
        setLastTable(table)
        // An answer that arrives after its tab was left must not close the next one.
        setTabId(shown => (shown === tabId ? null : shown))
      }}
    />
  )
}
