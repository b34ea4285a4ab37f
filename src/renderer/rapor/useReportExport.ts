import type { ReportFilters, ReportType } from '../../shared/api/rapor'
import { api } from '../api'
import { t } from '../i18n'
import { useAction } from '../kit/useAction'

/** The Excel button of a report tab, with the lines in which it reports. */
export function useReportExport() {
  const { run, isBusy, error, message, clear } = useAction()
  const exportReport = <Type extends ReportType>(type: Type, filters: ReportFilters[Type]) =>
    run(async () => {
      const { fileName } = await api.rapor.exportExcel(type, filters)
      return t('raporlar.excel_created', { fileName })
    }, 'raporlar.excel_error')
  return { exportReport, clear, isExporting: isBusy, error, message }
}
