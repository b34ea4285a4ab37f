import { type FormEvent, useState } from 'react'
import type { AccountType, BalanceReportRow } from '../../shared/api/cari'
import type { CariBalanceFilters } from '../../shared/api/rapor'
import { api } from '../api'
import { useT } from '../i18n'
import { type Column, DataTable } from '../kit/DataTable'
import { Select, TextInput } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { useRequestOnDemand } from '../kit/useRequestOnDemand'
import { ExportButton } from '../rapor/ExportButton'
import { useReportExport } from '../rapor/useReportExport'
import { ACCOUNT_TYPE_LABELS, ACCOUNT_TYPE_OPTIONS } from '../utils/labels'
import { formatCurrency } from '../utils/money'

const COLUMNS: Column<BalanceReportRow>[] = [
  { key: 'name', header: 'raporlar.col_cari_name', kind: 'grow', cell: row => row.name },
  { key: 'type', header: 'raporlar.col_cari_type', cell: row => ACCOUNT_TYPE_LABELS[row.account_type] },
  { key: 'phone', header: 'raporlar.col_phone', cell: row => row.phone },
  { key: 'owes', header: 'raporlar.col_debt_to_us', kind: 'amount', cell: row => formatCurrency(row.debtToUsKurus) },
  { key: 'owed', header: 'raporlar.col_our_debt', kind: 'amount', cell: row => formatCurrency(row.debtByUsKurus) },
  { key: 'status', header: 'common.status', cell: row => row.status },
]

const TYPES = ACCOUNT_TYPE_OPTIONS.filter(({ value }) => value !== 'agency')

/** What each account owes the business or is owed. */
export function CariRaporu() {
  const t = useT()
  const [search, setSearch] = useState('')
  const [type, setType] = useState<AccountType | ''>('')
  const report = useRequestOnDemand(api.rapor.cariBalance, 'raporlar.report_load_error')
  const { exportReport, clear, isExporting, error, message } = useReportExport()
  const filters: CariBalanceFilters = { search: search.trim() || undefined, account_type: type || undefined }

  const show = (event: FormEvent) => {
    event.preventDefault()
    clear()
    report.ask(filters)
  }

  return (
    <>
      <h2>{t('raporlar.cari_balance_title')}</h2>
      <form className="bar" onSubmit={show}>
        <TextInput
          type="search"
          placeholder={t('raporlar.cari_search_placeholder')}
          aria-label={t('raporlar.cari_search_placeholder')}
          value={search}
          onChange={setSearch}
        />
        <Select
          options={TYPES}
          emptyLabel={t('raporlar.all_cari_types')}
          aria-label={t('raporlar.col_cari_type')}
          value={type}
          onChange={value => setType(value as AccountType | '')}
        />
        <button type="submit" className="btn primary" aria-busy={report.isLoading}>
          {t('raporlar.show_report')}
        </button>
        {report.data && (
          <div className="push">
            <ExportButton isExporting={isExporting} onClick={() => exportReport('cariBalance', filters)} />
          </div>
        )}
      </form>
      <MessageLine error={error || report.error} message={message} />
      {(report.data || report.isLoading) && (
        <DataTable
          isWhole
          columns={COLUMNS}
          rows={report.data}
          filters={report.asked}
          isLoading={report.isLoading}
          emptyText={t('raporlar.no_records')}
          height="fill"
        />
      )}
    </>
  )
}
