import { useState } from 'react'
import { api } from '../../api'
import { useT } from '../../i18n'
import { useDateRangeChoice } from '../../kit/DateRangeChoice'
import { useRequest } from '../../kit/useRequest'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { useReportExport } from '../../rapor/useReportExport'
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

  return {
    ...cards,
    accounts,
    account,
    isExporting: exporting.isExporting,
    accountId: idOrNone(account),

    chooseAccount: (chosen: string) => {
      setAccount(chosen)
      setLatest({ card: 'all', isExport: false })
      for (const card of Object.values(cards)) if (card.report) card.load(idOrNone(chosen))
    },
    show: (card: ReportCardKey) => {
      setLatest({ card, isExport: false })
      cards[card].load(idOrNone(account))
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

function idOrNone(chosen: string): number | undefined {
  return chosen ? Number(chosen) : undefined
}

function useDailyCashReport() {
  const [date, setDate] = useState(todayStr)
  const { load, ...report } = usePeriodReport(api.rapor.dailyCash)
  return { ...report, date, setDate, load: (accountId?: number) => load(date !== '', date, accountId) }
}

function useCashRangeReport() {
  const choice = useDateRangeChoice()
  const { load, ...report } = usePeriodReport(api.rapor.cashRange)
  return {
    ...report,
    choice,
    load: (accountId?: number) => {
      const range = choice.resolve()
      load(range !== null, { ...range!, cash_account_id: accountId })
    },
  }
}

function useMonthlyCashReport() {
  const [month, setMonth] = useState(currentMonth)
  const { load, ...report } = usePeriodReport(api.rapor.monthlyCash)
  const [yearNumber = 0, monthNumber = 0] = month.split('-').map(Number)
  return {
    ...report,
    month,
    setMonth,
    period: { year: yearNumber, month: monthNumber },
    load: (accountId?: number) => load(month !== '', yearNumber, monthNumber, accountId),
  }
}

/** An emptied date field is answered here; the card keeps what it shows. */
function usePeriodReport<Args extends unknown[], Report>(request: (...args: Args) => Promise<Report>) {
  const t = useT()
  const { data: report, error, isLoading, ask } = useRequestOnDemand(request, 'raporlar.report_load_error')
  const [isPeriodMissing, setIsPeriodMissing] = useState(false)
  return {
    report,
    isLoading,
    error: isPeriodMissing ? t('raporlar.date_range_error') : error,
    load: (isPeriodChosen: boolean, ...args: Args) => {
      setIsPeriodMissing(!isPeriodChosen)
      if (isPeriodChosen) ask(...args)
    },
  }
}
