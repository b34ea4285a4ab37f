import { useMemo, useState } from 'react'
import type { AirlineEntry } from '../../../shared/api/turizm'
import { sumOf } from '../../../shared/arithmetic'
import { api } from '../../api'
import { useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { ChoiceButtons } from '../../kit/ChoiceButtons'
import { type Column, DataTable } from '../../kit/DataTable'
import { Figures } from '../../kit/Figures'
import { MessageLine } from '../../kit/MessageLine'
import { CASH_ROW_COLUMNS } from '../../kit/RecordCashTable'
import { CancelledBadge } from '../../kit/StatusBadge'
import { useRequest } from '../../kit/useRequest'
import { AIRLINE_PROVIDERS, optionList } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { columnsOf } from '../columns'
import { CashEntryForm } from '../money/CashEntryForm'
import { airlineEntry } from '../money/cashEntryKinds'

const ALL = '__all__'
const PROVIDER_TABS = [...optionList([[ALL, 'common.all']]), ...AIRLINE_PROVIDERS]
const KNOWN_AIRLINE_PROVIDERS: string[] = AIRLINE_PROVIDERS.map(({ value }) => value).filter(value => value !== 'other')

const { date, type, description, amount } = CASH_ROW_COLUMNS
const { text } = columnsOf<AirlineEntry>()
const COLUMNS: Column<AirlineEntry>[] = [
  date,
  type,
  text('provider', 'turizm.havayolu_col_provider', 'cut'),
  text('ticket_no', 'turizm.havayolu_col_ticket_no'),
  text('passenger_name', 'turizm.havayolu_col_passenger', 'grow'),
  description,
  amount,
  { key: 'status', header: 'common.status', cell: () => <CancelledBadge isCancelled={false} /> },
]

/** The cash book's airline rows by provider. They are loaded once; a provider's tab only picks from them. */
export function AirlineRevenuePanel() {
  const t = useT()
  const entries = useRequest(api.turizm.airlineEntries, [], 'turizm.havayolu_load_error')
  const [tab, setTab] = useState<(typeof PROVIDER_TABS)[number]['value']>(ALL)
  const [isAdding, setIsAdding] = useState(false)
  const rows = useMemo(() => entries.data?.filter(row => matchesAirlineProvider(row, tab)), [entries.data, tab])
  const provider = AIRLINE_PROVIDERS.find(({ value }) => value === tab)
  const total = {
    label: provider
      ? t('turizm.havayolu_total_provider', { provider: provider.label })
      : t('turizm.havayolu_total_all'),
    value: rows ? formatCurrency(sumOf(rows, incomeOf)) : '-',
  }
  const onSaved = () => {
    setIsAdding(false)
    entries.reload()
  }

  return (
    <>
      <h2 className="hidden-text">{t('turizm.tab_havayolu')}</h2>
      <div className="bar">
        <ChoiceButtons
          label={t('turizm.havayolu_col_provider')}
          options={PROVIDER_TABS}
          value={tab}
          onChange={setTab}
        />
        <div className="push">
          {!isAdding && <AddButton label={t('turizm.havayolu_hareket_btn')} onClick={() => setIsAdding(true)} />}
        </div>
      </div>
      <p className="hint">{t('turizm.havayolu_editable_hint')}</p>
      {isAdding && (
        <CashEntryForm
          kind={airlineEntry(provider?.value ?? '')}
          onSaved={onSaved}
          onCancel={() => setIsAdding(false)}
        />
      )}
      <MessageLine error={entries.error} />
      <Figures small figures={[total]} />
      <DataTable isWhole filters={tab} height="fill" columns={COLUMNS} rows={rows} isLoading={entries.isLoading} />
    </>
  )
}

/** "Other" holds the names that were typed; a row without a provider stands under "All" only. */
function matchesAirlineProvider({ provider }: AirlineEntry, tab: string): boolean {
  if (tab === ALL) return true
  if (tab === 'other') return Boolean(provider) && !KNOWN_AIRLINE_PROVIDERS.includes(provider!)
  return provider === tab
}

function incomeOf(row: AirlineEntry): number {
  return row.transaction_type === 'income' ? row.amount_kurus : 0
}
