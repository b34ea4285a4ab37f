import type { ReportFilters, ReportType } from '../../shared/api/rapor'
import { api } from '../api'
import { type TextKey, t } from '../i18n'
import { goToUnreadDate } from '../kit/CalendarInput'
import { useAction } from '../kit/useAction'

export interface ExportTexts {
  created: TextKey
  failure: TextKey
}

const TEXTS: ExportTexts = { created: 'raporlar.excel_created', failure: 'raporlar.excel_error' }

/** The Excel button of a report tab, with the lines in which it reports. */
export function useReportExport(texts = TEXTS) {
  const { run, isBusy, error, message, clear } = useAction()
  const exportReport = <Type extends ReportType>(type: Type, filters: ReportFilters[Type]) =>
    goToUnreadDate() ||
    run(async () => {
      const { fileName } = await api.rapor.exportExcel(type, filters)
      return t(texts.created, { fileName })
    }, texts.failure)
  return { exportReport, clear, isExporting: isBusy, error, message }
}
