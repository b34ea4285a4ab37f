import type { ExpenseRow } from '../../../shared/api/restoran'
import { sumOf } from '../../../shared/arithmetic'
import { COST_LIMITS, reachesMinimum } from '../../../shared/costRules'
import { api } from '../../api'
import { useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { type Column, DataTable } from '../../kit/DataTable'
import { Form } from '../../kit/Form'
import { MoneyField, WholeNumberField } from '../../kit/fields'
import { MessageLine } from '../../kit/MessageLine'
import { useForm } from '../../kit/useForm'
import { useRequest } from '../../kit/useRequest'
import { formatCurrency, formatKurus, getCurrencySymbol, parseAmountToKurusOrZero } from '../../utils/money'
import { parseNumberInput } from '../../utils/parseNumber'
import { nameError, priceError } from './checks'
import { NameField } from './NameField'
import { useRecordView, ViewHead } from './recordView'

const COLUMNS: Column<ExpenseRow>[] = [
  { key: 'name', header: 'restoran.maliyet_field_name', cell: expense => expense.name, kind: 'grow' },
  {
    key: 'amount',
    header: 'restoran.maliyet_expense_amount',
    cell: expense => formatCurrency(expense.amount_kurus),
    kind: 'number',
  },
  { key: 'divisor', header: 'restoran.maliyet_expense_divisor', cell: expense => expense.divisor, kind: 'number' },
  {
    key: 'share',
    header: 'restoran.maliyet_expense_share',
    cell: expense => formatCurrency(expense.share_kurus),
    kind: 'amount',
  },
]

/** Overheads, of which every product carries the same share. */
export function ExpensesManager() {
  const t = useT()
  const requests = api.restoran.maliyet.expenses
  const expenses = useRequest(requests.list, [], 'restoran.load_error')
  const view = useRecordView<Partial<ExpenseRow>>({ kind: 'expense', reload: expenses.reload, remove: requests.delete })
  const { action, form } = view

  const activeColumn: Column<ExpenseRow> = {
    key: 'active',
    header: 'restoran.maliyet_expense_active',
    cell: ({ id, name, is_active }) => (
      // Bare in the first cell, a ticked box would draw its row as selected.
      <span className="check">
        {' '}
        <input
          type="checkbox"
          aria-label={`${t('restoran.maliyet_expense_active')} ${name}`}
          checked={is_active === 1}
          disabled={action.isBusy}
          onChange={() => action.run(() => requests.update(id, { is_active: !is_active }), 'restoran.action_error')}
        />
      </span>
    ),
  }
  const totalKurus = expenses.data && sumOf(expenses.data, expense => (expense.is_active ? expense.share_kurus : 0))
  return (
    <>
      <ViewHead view="expenses">
        <AddButton label={t('restoran.maliyet_add_expense')} onClick={() => view.open({})} />
      </ViewHead>
      <MessageLine error={action.error || expenses.error} />
      <p>
        {t('restoran.maliyet_expenses_total')}: <b>{totalKurus !== undefined && formatCurrency(totalKurus)}</b>
      </p>
      {form && <ExpenseForm key={form.key} expense={form.start} onSaved={view.closeAndReload} onCancel={view.close} />}
      <DataTable
        height="fill"
        isWhole
        label={t('restoran.maliyet_expenses_title')}
        columns={[activeColumn, ...COLUMNS]}
        rows={expenses.data}
        rowState={expense => !expense.is_active && 'off'}
        isLoading={expenses.isLoading}
        emptyText={t('restoran.maliyet_expenses_empty')}
        actions={[
          { label: 'common.edit', onClick: view.open },
          { label: 'common.delete', onClick: view.askToDelete, isDanger: true },
        ]}
      />
      {view.dialog}
    </>
  )
}

interface ExpenseFormProps {
  /** Empty for a new one. */
  expense: Partial<ExpenseRow>
  onSaved: () => void
  onCancel: () => void
}

function ExpenseForm({ expense, onSaved, onCancel }: ExpenseFormProps) {
  const t = useT()
  const { create, update } = api.restoran.maliyet.expenses
  const { id, name = '', amount_kurus, divisor = 1 } = expense
  const form = useForm({
    initial: { name, amount: id ? formatKurus(amount_kurus) : '', divisor: String(divisor) },
    check: values => ({
      name: nameError(values.name),
      amount: priceError(values.amount),
      divisor: reachesMinimum(parseNumberInput(values.divisor), COST_LIMITS.divisor)
        ? undefined
        : t('restoran.err_maliyet_divisor_invalid'),
    }),
    save: values => {
      const data = {
        name: values.name.trim(),
        amount_kurus: parseAmountToKurusOrZero(values.amount),
        divisor: parseNumberInput(values.divisor)!,
      }
      return id ? update(id, data) : create(data)
    },
    onSaved,
    failureText: 'restoran.action_error',
  })
  return (
    <Form form={form} onCancel={onCancel}>
      <NameField {...form.field('name')} />
      <MoneyField {...form.field('amount')} label={t('restoran.maliyet_expense_amount')} required />
      <WholeNumberField {...form.field('divisor')} label={t('restoran.maliyet_expense_divisor')} required />
      <p className="hint wide">{t('restoran.maliyet_expense_divisor_hint', { symbol: getCurrencySymbol() })}</p>
    </Form>
  )
}
