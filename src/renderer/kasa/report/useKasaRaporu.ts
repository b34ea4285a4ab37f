import { useState } from 'react'
import { api } from '../../api'
import { useT } from '../../i18n'
import { useRequest } from '../../kit/useRequest'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { useReportExport } from '../../raporlar/useReportExport'
import { type DateRangePreset, resolveDateRange } from '../../utils/dateRangePresets'
import { currentMonth, todayStr } from '../../utils/dates'

export type ReportCardKey = 'daily' | 'range' | 'monthly'

export type KasaRaporuState = ReturnType<typeof useKasaRaporu>

/** The three reports of the tab; each asks with its fields as they stand when it is asked for. */
export function useKasaRaporu() {
  const accounts = useRequest(api.kasa.accounts.list, [], 'raporlar.report_load_error').data ?? []
  const [account, setAccount] = useState('')
  const cards = { daily: useDailyCashReport(), range: useCashRangeReport(), monthly: useMonthlyCashReport() }
  const exporting = useReportExport()
  const [latest, setLatest] = useState<{ card: ReportCardKey | 'all'; isExport: boolean }>()

  const accountId = (chosen: string) => (chosen ? Number(chosen) : undefined)

  return {
    ...cards,
    accounts,
    account,
    isExporting: exporting.isExporting,
    accountFilter: account ? { cash_account_id: Number(account) } : {},

    chooseAccount: (chosen: string) => {
      setAccount(chosen)
      setLatest({ card: 'all', isExport: false })
      for (const card of Object.values(cards)) if (card.report) card.load(accountId(chosen))
    },
    show: (card: ReportCardKey) => {
      setLatest({ card, isExport: false })
      cards[card].load(accountId(account))
    },
    exportFrom: (card: ReportCardKey): typeof exporting.exportReport => {
      return (type, filters) => {
        setLatest({ card, isExport: true })
        return exporting.exportReport(type, filters)
      }
    },
    /** Only the latest action is reported on, in the card where the user looks. */
    linesOf: (card: ReportCardKey): { error?: string; message?: string } => {
      if (latest?.card !== card && latest?.card !== 'all') return {}
      return latest.isExport ? exporting : { error: cards[card].error }
    },
  }
}

function useDailyCashReport() {
  const [date, setDate] = useState(todayStr)
  const { data: report, error, isLoading, ask } = useRequestOnDemand(api.rapor.dailyCash, 'raporlar.report_load_error')
  return { date, setDate, report, error, isLoading, load: (accountId?: number) => ask(date, accountId) }
}

function useCashRangeReport() {
  const t = useT()
  const [preset, setPreset] = useState<DateRangePreset>('this_month')
  const [custom, setCustom] = useState(() => ({ from: todayStr(), to: todayStr() }))
  const [isRangeMissing, setIsRangeMissing] = useState(false)
  const { data: report, error, isLoading, ask } = useRequestOnDemand(api.rapor.cashRange, 'raporlar.report_load_error')

  const load = (accountId?: number) => {
    const range = resolveDateRange(preset, custom.from, custom.to)
    const isMissing = !range.date_from || !range.date_to
    setIsRangeMissing(isMissing)
    if (!isMissing) ask({ ...range, cash_account_id: accountId })
  }
  return {
    preset,
    setPreset,
    custom,
    setCustom,
    report,
    error: isRangeMissing ? t('raporlar.date_range_error') : error,
    isLoading,
    load,
  }
}

function useMonthlyCashReport() {
  const [month, setMonth] = useState(currentMonth)
  const {
    data: report,
    error,
    isLoading,
    ask,
  } = useRequestOnDemand(api.rapor.monthlyCash, 'raporlar.report_load_error')
  const [yearNumber = 0, monthNumber = 0] = month.split('-').map(Number)
  return {
    month,
    setMonth,
    period: { year: yearNumber, month: monthNumber },
    report,
    error,
    isLoading,
    load: (accountId?: number) => ask(yearNumber, monthNumber, accountId),
  }
}
