import type { CashBalanceSummary, CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { DataTable } from '../kit/DataTable'
import { ExcelMenu } from '../kit/ExcelMenu'
import { Figures } from '../kit/Figures'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useDebouncedValue } from '../kit/useDebouncedValue'
import { useExcelOperations } from '../kit/useExcelOperations'
import { usePagedList } from '../kit/usePagedList'
import { useRequest } from '../kit/useRequest'
import { useSelection } from '../kit/useSelection'
import { formatCurrency } from '../utils/money'
import { useCashColumns } from './cashColumns'
import { KasaFilterInputs } from './KasaFilterInputs'
import { buildFilters, useKasaFilters } from './useKasaFilters'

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
  const action = useAction(reload, transactions)
  const { confirm, dialog } = useConfirm()
  const excel = useExcelOperations(action)

  const cancel = (transaction: CashListRow) =>
    confirm({
      title: t('kasa.cancel_movement'),
      message: t('kasa.cancel_confirm'),
      // Cancelled here, it comes back with the tour's next save.
      warning: transaction.category === 'turizm_tur' ? t('errTravel.tour_income_locked') : undefined,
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
        <KasaFilterInputs filters={filters} onChange={change} />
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
