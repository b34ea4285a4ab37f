import type { FormEvent, ReactNode } from 'react'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { ChoiceButtons } from '../../kit/ChoiceButtons'
import { MessageLine } from '../../kit/MessageLine'
import { ExportButton } from '../../rapor/ExportButton'
import type { KasaRaporuState, ReportCardKey } from './useKasaRaporu'

export type ReportView = 'table' | 'chart'

interface ReportCardProps {
  tab: KasaRaporuState
  card: ReportCardKey
  title: string
  /** What the report is asked for by. */
  fields: ReactNode
  onExport: () => void
  /** For a report that can also be drawn. */
  viewChoice?: { view: ReportView; setView: (view: ReportView) => void }
  children: ReactNode
}

export function ReportCard({ tab, card, title, fields, onExport, viewChoice, children }: ReportCardProps) {
  const t = useT()
  const { report, isLoading } = tab[card]
  const show = (event: FormEvent) => {
    event.preventDefault()
    tab.show(card)
  }
  return (
    <Block title={title}>
      <form className="bar" noValidate onSubmit={show}>
        {fields}
        <button type="submit" className="btn" aria-busy={isLoading}>
          {t('raporlar.show_report')}
        </button>
        {report && (
          <div className="push">
            {viewChoice && (
              <ChoiceButtons
                label={title}
                options={[
                  { value: 'table', label: t('raporlar.table_view') },
                  { value: 'chart', label: t('raporlar.chart_view') },
                ]}
                value={viewChoice.view}
                onChange={viewChoice.setView}
              />
            )}
            <ExportButton isExporting={tab.isExporting} onClick={onExport} />
          </div>
        )}
      </form>
      <MessageLine {...tab.linesOf(card)} />
      {report && <div className="stack">{children}</div>}
    </Block>
  )
}
