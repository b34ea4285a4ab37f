import { SummaryCard, useTradeTab } from './SummaryCard'

export function AlisRaporu() {
  const tab = useTradeTab()
  return (
    <div className="stack">
      <SummaryCard kind="alis" tab={tab} />
    </div>
  )
}
