import { useMemo } from 'react'
import type { CashBalanceSummary, CashListRow, CashPaymentType, CashTransactionType } from '../../shared/api/kasa'
import { api } from '../api'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { DataTable } from '../kit/DataTable'
import { ExcelMenu } from '../kit/ExcelMenu'
import { Figures } from '../kit/Figures'
import { CheckField } from '../kit/fields'
import { DateRangeInput, Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { SearchInput } from '../kit/SearchInput'
import { SearchSelect } from '../kit/SearchSelect'
import { useAction } from '../kit/useAction'
import { useCariNames } from '../kit/useCariNames'
import { useConfirm } from '../kit/useConfirm'
import { useDebouncedValue } from '../kit/useDebouncedValue'
import { useExcelOperations } from '../kit/useExcelOperations'
import { usePagedList } from '../kit/usePagedList'
import { useRequest } from '../kit/useRequest'
import { useSelection } from '../kit/useSelection'
import { CASH_TYPE_OPTIONS, cashCategoryOptions, PAYMENT_TYPE_OPTIONS, recordOption } from '../utils/labels'
import { formatCurrency } from '../utils/money'
import { useCashColumns } from './cashColumns'
import { buildFilters, type KasaFilters, useKasaFilters } from './useKasaFilters'
import { usePropertyOptions } from './usePropertyOptions'

interface KasaListProps {
  onAdd: () => void
  onEdit: (transaction: CashListRow) => void
  onTemplates: () => void
}

export function KasaList({ onAdd, onEdit, onTemplates }: KasaListProps) {
  const t = useT()
  const { filters, change } = useKasaFilters()
  const settledFilters = buildFilters({ ...filters, search: useDebouncedValue(filters.search) })
  const transactions = usePagedList(api.kasa.list, settledFilters, 'kasa.load_error')
  const balance = useRequest(api.kasa.balance, [], 'kasa.load_error')
  const selection = useSelection()
  const columns = useCashColumns(transactions.rows)

  const reload = () => {
    selection.clear()
    transactions.reload()
    balance.reload()
  }
  const action = useAction(reload)
  const { confirm, dialog } = useConfirm()
  const excel = useExcelOperations(action)

  const cancel = (transaction: CashListRow) =>
    confirm({
      title: t('kasa.cancel_movement'),
      message: t('kasa.cancel_confirm'),
      confirmText: t('common.cancel_action'),
      onConfirm: () => action.run(() => api.kasa.cancel(transaction.id), 'kasa.cancel_error'),
    })

  const cancelSelected = () =>
    confirm({
      title: t('kasa.bulk_cancel'),
      message: t('kasa.bulk_cancel_confirm', { count: selection.count }),
      warning: t('common.irreversible_warning'),
      confirmText: t('kasa.bulk_cancel'),
      onConfirm: () => action.run(() => api.kasa.bulkCancel([...selection.selected]), 'kasa.bulk_cancel_error'),
    })

  return (
    <>
      <p className="hint">{t('kasa.page_hint_all')}</p>
      {balance.data && <BalanceFigures balance={balance.data} />}
      <div className="bar">
        <FilterInputs filters={filters} onChange={change} />
        <div className="push">
          <ExcelMenu
            isBusy={excel.loading}
            items={[
              excel.templateItem(api.kasa.downloadTemplate),
              excel.importItem(api.kasa, reload),
              excel.exportItem(() => api.kasa.exportExcel(buildFilters(filters))),
              excel.folderItem,
            ]}
          />
          <button type="button" className="btn" onClick={onTemplates}>
            {t('recurring.manage_button')}
          </button>
          <AddButton label={t('kasa.add_new')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || transactions.error || balance.error} message={action.message} />
      <DataTable
        height="fill"
        columns={columns}
        rows={transactions.rows}
        paging={transactions.paging}
        isLoading={transactions.isLoading}
        rowState={row => row.is_cancelled === 1 && 'cancelled'}
        selection={selection}
        bulkAction={{ label: t('kasa.bulk_cancel'), onClick: cancelSelected }}
        actions={[
          { label: 'common.edit', onClick: onEdit, isHidden: isCancelled },
          { label: 'common.cancel_action', onClick: cancel, isHidden: isCancelled, isDanger: true },
        ]}
      />
      {dialog}
      {excel.dialog}
    </>
  )
}

const isCancelled = (row: CashListRow) => row.is_cancelled === 1

/** All cash accounts together, whatever the list is narrowed to. */
function BalanceFigures({ balance }: { balance: CashBalanceSummary }) {
  const t = useT()
  const { balanceKurus, openingKurus, incomeKurus, expenseKurus } = balance
  return (
    <Figures
      small
      figures={[
        {
          label: t('kasa.balance_title'),
          value: formatCurrency(balanceKurus),
          tone: balanceKurus < 0 ? 'out' : undefined,
          isTotal: true,
        },
        ...(openingKurus > 0 ? [{ label: t('kasa.opening_balance'), value: formatCurrency(openingKurus) }] : []),
        { label: t('kasa.total_income'), value: formatCurrency(incomeKurus) },
        { label: t('kasa.total_expense'), value: formatCurrency(expenseKurus) },
      ]}
    />
  )
}

const CATEGORY_OPTIONS = cashCategoryOptions({ turizm: true, emlak: true })
const PAYMENT_OPTIONS = PAYMENT_TYPE_OPTIONS.filter(option => option.value !== '')

interface FilterInputsProps {
  filters: KasaFilters
  onChange: (changes: Partial<KasaFilters>) => void
}

function FilterInputs({ filters, onChange }: FilterInputsProps) {
  const t = useT()
  const accounts = useCariNames().names
  const propertyOptions = usePropertyOptions()
  const accountOptions = useMemo(
    () => [{ value: 'none', label: t('kasa.no_account') }, ...accounts.map(recordOption)],
    [accounts, t],
  )
  return (
    <>
      <SearchInput
        style={{ '--min': '250px' }}
        placeholder={t('kasa.search_placeholder')}
        value={filters.search}
        onChange={search => onChange({ search })}
      />
      <Select
        options={CASH_TYPE_OPTIONS}
        emptyLabel={t('kasa.all_types')}
        aria-label={t('kasa.transaction_type')}
        value={filters.transactionType}
        onChange={type => onChange({ transactionType: type as CashTransactionType | '' })}
      />
      <Select
        style={{ '--min': '130px' }}
        options={CATEGORY_OPTIONS}
        emptyLabel={t('kasa.all_categories')}
        aria-label={t('common.category')}
        value={filters.category}
        onChange={category => onChange({ category })}
      />
      <Select
        style={{ '--min': '162px' }}
        options={PAYMENT_OPTIONS}
        emptyLabel={t('kasa.all_payment_types')}
        aria-label={t('kasa.payment_type')}
        value={filters.paymentType}
        onChange={type => onChange({ paymentType: type as CashPaymentType | '' })}
      />
      <SearchSelect
        options={accountOptions}
        emptyLabel={t('kasa.all_accounts')}
        aria-label={t('kasa.related_account')}
        value={filters.cariAccountId}
        onChange={cariAccountId => onChange({ cariAccountId })}
      />
      <SearchSelect
        options={propertyOptions}
        emptyLabel={t('kasa.property_filter_all')}
        aria-label={t('kasa.col_property')}
        value={filters.propertyId}
        onChange={propertyId => onChange({ propertyId })}
      />
      <DateRangeInput
        from={filters.from}
        to={filters.to}
        onChange={(from, to) => onChange({ from, to })}
        fromLabel={t('common.start_date')}
        toLabel={t('common.end_date')}
      />
      <CheckField
        label={t('kasa.show_cancelled')}
        value={filters.showsCancelled}
        onChange={showsCancelled => onChange({ showsCancelled })}
      />
    </>
  )
}
