import { ChoiceButtons } from '../kit/ChoiceButtons'
import { optionList } from '../utils/labels'

export type ReportView = 'table' | 'chart'

const VIEWS = optionList<ReportView>([
  ['table', 'raporlar.table_view'],
  ['chart', 'raporlar.chart_view'],
])

export function ViewChoice(props: { label: string; value: ReportView; onChange: (view: ReportView) => void }) {
  return <ChoiceButtons {...props} options={VIEWS} />
}
