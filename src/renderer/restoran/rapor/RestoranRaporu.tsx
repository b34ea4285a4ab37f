import { useState } from 'react'
import type { RestaurantReportData } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { DateRangeChoice, useDateRangeChoice } from '../../kit/DateRangeChoice'
import { MessageLine } from '../../kit/MessageLine'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { ReportCard, useReportTab } from '../../rapor/ReportCard'
import { type ReportView, ViewChoice } from '../../rapor/ViewChoice'
import { ReportCharts } from './ReportCharts'
import { ReportFigures } from './ReportFigures'
import { BreakdownTables, LossTables } from './ReportTables'
import { screenSections } from './sections'

export function RestoranRaporu() {
  const t = useT()
  const tab = useReportTab()
  const choice = useDateRangeChoice('this_month', { customDate: '' })
  const request = useRequestOnDemand(api.restoran.reports.get, 'restoran_rapor.load_error')
  const [view, setView] = useState<ReportView>('table')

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
        tools={<ViewChoice label={t('restoran_rapor.title')} value={view} onChange={setView} />}
        request={request}
        onShow={() => request.ask(choice.bounds())}
        onExport={() => tab.exportReport('restoranReport', choice.bounds())}
      >
        {report && <ReportFigures report={report} />}
        {!sections && <MessageLine info={t('restoran_rapor.no_data')} />}
        {sections &&
          (view === 'table' ? <BreakdownTables sections={sections} /> : <ReportCharts sections={sections} />)}
        {sections && <LossTables sections={sections} />}
      </ReportCard>
    </div>
  )
}

/** A day may have no tab of its own and still the money of last night's. */
function isEmpty(report: RestaurantReportData): boolean {
  const { tabCount, payments, voidedItemCount, cancelledTabCount } = report
  return tabCount + payments.length + voidedItemCount + cancelledTabCount === 0
}
