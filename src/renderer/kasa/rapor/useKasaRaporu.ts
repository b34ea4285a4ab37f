import { useEffect, useState } from 'react'
import type { VatFilters } from '../../../shared/api/rapor/vat'
import { api } from '../../api'
import { useT } from '../../i18n'
import { useDateRangeChoice } from '../../kit/DateRangeChoice'
import { useCurrentPeriod } from '../../kit/useCurrentPeriod'
import { useRequest } from '../../kit/useRequest'
import { useRequestOnDemand } from '../../kit/useRequestOnDemand'
import { useReportTab } from '../../rapor/ReportCard'
import { currentMonth, todayStr } from '../../utils/dates'

export type KasaRaporuState = ReturnType<typeof useKasaRaporu>

/** The three reports of the tab; each asks with its fields as they stand when it is asked for. */
export function useKasaRaporu() {
  const accounts = useRequest(api.kasa.accounts.list, [], 'raporlar.report_load_error').data ?? []
  const [account, setAccount] = useState('')
  const cards = { daily: useDailyCashReport(), range: useCashRangeReport(), monthly: useMonthlyCashReport() }
  const tab = useReportTab()

  return {
    ...tab,
    ...cards,
    accounts,
    account,
    accountId: idOrNone(account),

    chooseAccount: (chosen: string) => {
      setAccount(chosen)
      tab.setLatest({})
      for (const card of Object.values(cards)) if (card.data) card.load(idOrNone(chosen))
    },
  }
}

function idOrNone(chosen: string): number | undefined {
  return chosen ? Number(chosen) : undefined
}

function useDailyCashReport() {
  const { load, ...report } = usePeriodReport(api.rapor.dailyCash, ({ date }) => ({ date_from: date, date_to: date }))
  const [date, setDate] = useCurrentPeriod(todayStr, () => report.data !== undefined)
  return { ...report, date, setDate, load: (accountId?: number) => load(date !== '', date, accountId) }
}

function useCashRangeReport() {
  const choice = useDateRangeChoice()
  const { load, ...report } = usePeriodReport(api.rapor.cashRange, ({ date_from, date_to }) => ({ date_from, date_to }))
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
  const { load, ...report } = usePeriodReport(api.rapor.monthlyCash, ({ year, month }) => ({ year, month }))
  const [month, setMonth] = useCurrentPeriod(currentMonth, () => report.data !== undefined)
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
function usePeriodReport<Args extends unknown[], Report>(
  request: (...args: Args) => Promise<Report>,
  periodOf: (report: Report) => VatFilters,
) {
  const t = useT()
  const { data, error, isLoading, ask, asked } = useRequestOnDemand(request, 'raporlar.report_load_error')
  const [isPeriodMissing, setIsPeriodMissing] = useState(false)
  const vat = useRequestOnDemand(api.rapor.vatSummary, 'raporlar.report_load_error')
  useEffect(() => {
    if (data) vat.ask(periodOf(data))
  }, [data])
  return {
    data,
    isLoading,
    asked,
    error: isPeriodMissing ? t('raporlar.date_range_error') : error,
    /** The report stands without it, so its failure only hides it. */
    vatSummary: vat.error ? undefined : vat.data,
    load: (isPeriodChosen: boolean, ...args: Args) => {
      setIsPeriodMissing(!isPeriodChosen)
      if (isPeriodChosen) ask(...args)
    },
  }
}
