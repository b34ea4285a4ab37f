import { useState } from 'react'
import type { TurizmReportData, TurizmReportFilters } from '../../../shared/api/turizm'
import { useT } from '../../i18n'
import { ChoiceButtons } from '../../kit/ChoiceButtons'
import { DataTable } from '../../kit/DataTable'
import { DateRangeChoice, useDateRangeChoice } from '../../kit/DateRangeChoice'
import { Figures } from '../../kit/Figures'
import { Select } from '../../kit/inputs'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { ReportCard, useReportTab } from '../../rapor/ReportCard'
import { resolveDateRange } from '../../utils/dateRangePresets'
import { optionList } from '../../utils/labels'
import {
  HOTEL_REPORT,
  INSURANCE_REPORT,
  type ReportConfig,
  TOUR_REPORT,
  VEHICLE_REPORT,
  VISA_REPORT,
} from './reportConfigs'

/** Each has its own key, so that none takes over the choices of the one before. */
const PANELS = {
  tur: <TurizmReportPanel key="tur" config={TOUR_REPORT} />,
  otel: <TurizmReportPanel key="otel" config={HOTEL_REPORT} />,
  arac: <TurizmReportPanel key="arac" config={VEHICLE_REPORT} />,
  vize: <TurizmReportPanel key="vize" config={VISA_REPORT} />,
  sigorta: <TurizmReportPanel key="sigorta" config={INSURANCE_REPORT} />,
}
type ReportKey = keyof typeof PANELS
const TURIZM_REPORT_TABS = optionList((Object.keys(PANELS) as ReportKey[]).map(key => [key, `raporlar.sub_${key}`]))

const EXPORT_TEXTS = { created: 'raporlar.turizm_excel_created', failure: 'raporlar.turizm_excel_error' } as const

export function TurizmRaporu() {
  const t = useT()
  const [key, setKey] = useState<ReportKey>('tur')
  return (
    <>
      <div className="bar">
        <ChoiceButtons label={t('raporlar.tab_turizm')} options={TURIZM_REPORT_TABS} value={key} onChange={setKey} />
      </div>
      {PANELS[key]}
    </>
  )
}

type AnyReport = TurizmReportData<{ has_participants: boolean }, unknown>

function TurizmReportPanel<Report extends AnyReport>({ config }: { config: ReportConfig<Report> }) {
  const { type, filter } = config
  const t = useT()
  const tab = useReportTab(EXPORT_TEXTS)
  const period = useDateRangeChoice('this_year')
  const [status, setStatus] = useState('')
  const request = useRequestOnDemand(config.request, 'raporlar.report_load_error_short')
  const report = request.data
  // Read at the click. A date left empty leaves that end open.
  const filters = (): TurizmReportFilters => ({
    ...resolveDateRange(period.preset, period.from, period.to),
    ...(filter && status && { [filter.field]: status }),
  })
  const hasStars = type !== 'tourReport' && report?.rows.some(row => row.has_participants)

  return (
    <ReportCard
      isMain
      tab={tab}
      title={t(config.title)}
      request={request}
      onShow={() => request.ask(filters())}
      onExport={() => tab.exportReport(type, filters())}
      fields={
        <>
          <DateRangeChoice choice={period} label={t('raporlar.col_date_range')} />
          {filter && (
            <Select
              aria-label={t('common.status')}
              style={{ '--min': '190px' }}
              options={filter.options}
              emptyLabel={t(filter.all)}
              value={status}
              onChange={setStatus}
            />
          )}
        </>
      }
    >
      {report && <Figures small figures={config.figures(report)} />}
      <DataTable
        columns={config.columns}
        rows={report?.rows}
        isLoading={request.isLoading}
        filters={report?.filters}
        emptyText={t('raporlar.no_records_in_range')}
      />
      {hasStars && <p className="hint">{t('raporlar.participant_total_note')}</p>}
    </ReportCard>
  )
}
