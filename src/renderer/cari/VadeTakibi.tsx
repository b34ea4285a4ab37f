import { useState } from 'react'
import type { DueItem, DueSection } from '../../shared/api/cari'
import { api } from '../api'
import { type TextKey, t, useT } from '../i18n'
import { type Column, DataTable } from '../kit/DataTable'
import { Figures } from '../kit/Figures'
import { Fold } from '../kit/Fold'
import { Loading } from '../kit/Loading'
import { MessageLine } from '../kit/MessageLine'
import { useRequest } from '../kit/useRequest'
import { ExportButton } from '../rapor/ExportButton'
import { useReportExport } from '../rapor/useReportExport'
import { formatDate } from '../utils/dates'
import { ACCOUNT_TYPE_LABELS } from '../utils/labels'
import { formatCurrency } from '../utils/money'

/** Far more than a section shows without scrolling. */
const FIRST_ROWS = 50

const SECTIONS: { key: DueSection; title: TextKey; emptyText: TextKey }[] = [
  { key: 'overdue', title: 'raporlar.overdue', emptyText: 'raporlar.overdue_empty' },
  { key: 'upcoming', title: 'raporlar.upcoming_within_30', emptyText: 'raporlar.upcoming_empty' },
  { key: 'future', title: 'raporlar.future_label', emptyText: 'raporlar.future_empty' },
]

const COLUMNS: Column<DueItem>[] = [
  { key: 'account', header: 'raporlar.col_cari_account', kind: 'grow', cell: item => item.cari_name },
  { key: 'type', header: 'raporlar.col_type_label', cell: item => ACCOUNT_TYPE_LABELS[item.account_type] },
  { key: 'due', header: 'raporlar.col_due_date', cell: item => formatDate(item.due_date) },
  {
    key: 'days',
    header: 'raporlar.col_days_left',
    kind: 'number',
    tone: item => (item.daysLeft < 0 ? 'out' : item.daysLeft === 0 ? 'alert' : undefined),
    cell: item => daysLeftText(item.daysLeft),
  },
  { key: 'amount', header: 'common.amount', kind: 'amount', cell: item => formatCurrency(item.amount_kurus) },
  { key: 'description', header: 'common.description', kind: 'grow', cell: item => item.description },
]

/** Open receivables with a due date: what is late, what comes within a month, what comes later. */
export function VadeTakibi() {
  const t = useT()
  const { data, error, isLoading, reload } = useDueReport()
  const [openSections, setOpenSections] = useState<DueSection[]>(['overdue', 'upcoming'])
  const exporting = useReportExport()
  if (!data) return isLoading ? <Loading /> : <MessageLine error={error} />

  const totalKurus = data.totalOverdueKurus + data.totalUpcomingKurus + data.totalFutureKurus
  const refresh = () => {
    exporting.clear()
    reload()
  }
  const toggle = (section: DueSection) =>
    setOpenSections(SECTIONS.map(({ key }) => key).filter(key => openSections.includes(key) !== (key === section)))

  return (
    <>
      <MessageLine error={error} />
      <Figures
        figures={[
          { label: t('raporlar.overdue'), value: formatCurrency(data.totalOverdueKurus), tone: 'out' },
          { label: t('raporlar.upcoming_30'), value: formatCurrency(data.totalUpcomingKurus), tone: 'alert' },
          { label: t('raporlar.future_30'), value: formatCurrency(data.totalFutureKurus) },
          { label: t('raporlar.total_receivable'), value: formatCurrency(totalKurus), isTotal: true },
        ]}
      />
      {SECTIONS.map(({ key, title, emptyText }) => (
        <VadeSection
          key={key}
          title={t(title)}
          items={data[key]}
          count={data.counts[key]}
          emptyText={t(emptyText)}
          isOpen={openSections.includes(key)}
          onToggle={() => toggle(key)}
        />
      ))}
      {totalKurus === 0 && <p className="muted">{t('raporlar.no_receivable_msg')}</p>}
      <div className="bar">
        <button type="button" className="btn" disabled={isLoading} aria-busy={isLoading} onClick={refresh}>
          {t('raporlar.refresh')}
        </button>
        <ExportButton
          isExporting={exporting.isExporting}
          onClick={() => exporting.exportReport('vadeTakibi', { sections: openSections })}
        />
        <MessageLine error={exporting.error} message={exporting.message} />
      </div>
    </>
  )
}

/** Thousands of rows take a while to arrive, so the totals and the first rows come ahead of them. */
function useDueReport() {
  const beginning = useRequest(api.rapor.vadeTakibi, [FIRST_ROWS], 'raporlar.vade_load_error')
  const hasMore = Object.values(beginning.data?.counts ?? {}).some(count => count > FIRST_ROWS)
  const whole = useRequest(api.rapor.vadeTakibi, hasMore ? [] : null, 'raporlar.vade_load_error')
  return hasMore ? { ...whole, data: whole.data ?? beginning.data } : beginning
}

interface VadeSectionProps {
  title: string
  items: DueItem[]
  count: number
  emptyText: string
  isOpen: boolean
  onToggle: () => void
}

function VadeSection({ title, items, count, emptyText, isOpen, onToggle }: VadeSectionProps) {
  const t = useT()
  return (
    <section className="block">
      <h2>
        <Fold isOpen={isOpen} onToggle={onToggle}>
          {title} {count > 0 && `(${t('raporlar.record_count', { count })})`}
        </Fold>
      </h2>
      {isOpen && items.length === 0 && <p className="muted">{emptyText}</p>}
      {isOpen && items.length > 0 && (
        <DataTable isWhole height="low" columns={COLUMNS} rows={items} isLoading={items.length < count} label={title} />
      )}
    </section>
  )
}

function daysLeftText(daysLeft: number): string {
  if (daysLeft === 0) return t('raporlar.today')
  return daysLeft < 0
    ? t('raporlar.days_passed', { days: -daysLeft })
    : t('raporlar.days_remaining', { days: daysLeft })
}
