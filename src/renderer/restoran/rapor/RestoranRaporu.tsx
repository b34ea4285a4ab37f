import { useState } from 'react'
import type { RestaurantReportData, RestoranReportFilters } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { ChoiceButtons } from '../../kit/ChoiceButtons'
import { DateRangeChoice, useDateRangeChoice } from '../../kit/DateRangeChoice'
import { MessageLine } from '../../kit/MessageLine'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { ReportCard, useReportTab } from '../../rapor/ReportCard'
import { resolveDateRange } from '../../utils/dateRangePresets'
import { optionList } from '../../utils/labels'
import { ReportCharts } from './ReportCharts'
import { ReportFigures } from './ReportFigures'
import { BreakdownTables, LossTables } from './ReportTables'
import { screenSections } from './sections'

type View = 'tablo' | 'grafik'

const VIEWS = optionList<View>([
  ['tablo', 'raporlar.table_view'],
  ['grafik', 'raporlar.chart_view'],
])

export function RestoranRaporu() {
  const t = useT()
  const tab = useReportTab()
  const choice = useDateRangeChoice('this_month', { customDate: '' })
  const request = useRequestOnDemand(api.restoran.reports.get, 'restoran_rapor.load_error')
  const [view, setView] = useState<View>('tablo')

  const filters = (): RestoranReportFilters => {
    const bounds = Object.entries(resolveDateRange(choice.preset, choice.from, choice.to))
    return Object.fromEntries(bounds.filter(([, date]) => date))
  }
  const report = request.data
  const sections = report && !isEmpty(report) ? screenSections(report) : undefined
  return (
    <div className="stack">
      <ReportCard
        isMain
        isEmpty={!sections}
        tab={tab}
        title={t('restoran_rapor.title')}
        fields={<DateRangeChoice choice={choice} label={t('raporlar.range_title')} />}
        tools={<ChoiceButtons label={t('restoran_rapor.title')} options={VIEWS} value={view} onChange={setView} />}
        request={request}
        onShow={() => request.ask(filters())}
        onExport={() => tab.exportReport('restoranReport', filters())}
      >
        {report && <ReportFigures report={report} />}
        {!sections && <MessageLine info={t('restoran_rapor.no_data')} />}
      </ReportCard>
      {sections && (view === 'tablo' ? <BreakdownTables sections={sections} /> : <ReportCharts sections={sections} />)}
      {sections && <LossTables sections={sections} />}
    </div>
  )
}

/** A day may have no tab of its own and still the money of last night's. */
function isEmpty(report: RestaurantReportData): boolean {
  const { tabCount, payments, voidedItemCount, cancelledTabCount } = report
  return tabCount + payments.length + voidedItemCount + cancelledTabCount === 0
}
