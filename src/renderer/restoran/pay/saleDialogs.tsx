/*
 * Two ways to turn a tab into a sale: closing it with all that is unpaid, or selling chosen units
 * of its lines. Both read the tab from the editor, work out the amount due, and leave the payment
 * type, the confirmation and the messages to `PaymentDialog`. Its options come back through
 * `onConfirm`, where each dialog adds the amount that it displayed, so the core can compare it
 * with its own.
 */
import { useState } from 'react'
import type { TabItem } from '../../../shared/api/restoran'
import { lineHasDiscount } from '../../../shared/tabLineMoney'
import { api } from '../../api'
import { useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { QuantityInput } from '../../kit/inputs'
import { formatQuantity, quantityInputText } from '../../utils/formatQuantity'
import { formatCurrency } from '../../utils/money'
import { unpaidLines, useEditor } from '../tab/editor'
import { PaymentDialog } from './PaymentDialog'
import { readSelection, type TypedUnits } from './selection'
import type { PayDialogProps } from './usePayment'

/** Sells all that is unpaid and frees the table. */
export function CloseDialog({ seenKurus }: PayDialogProps) {
  const t = useT()
  const { tab } = useEditor()
  // Read from the live tab on each render, so it may differ from `seenKurus`; the dialog gets both
  // and can announce the difference.
  const dueKurus = tab.remaining_kurus
  // Tells the two reasons for a zero apart. A deposit or a lack of unpaid lines means that money
  // was taken; otherwise the unpaid lines cost nothing, as with a 30.00 line discounted by 30.00.
  const isPaidAlready = tab.deposit_kurus > 0 || unpaidLines(tab).length === 0
  const nothingDueText = t(isPaidAlready ? 'restoran.tab_payment_close_zero' : 'restoran.tab_payment_close_free')
  return (
    <PaymentDialog
      title={t('restoran.close_title', { table: tab.table_no })}
      seenKurus={seenKurus}
      dueKurus={dueKurus}
      nothingDueText={dueKurus === 0 ? nothingDueText : undefined}
      confirmText={t('restoran.confirm_close')}
      onConfirm={options => api.restoran.payments.closeTab(tab.id, { ...options, expected_remaining_kurus: dueKurus })}
    />
  )
}

const LINE_COLUMNS: Column<TabItem>[] = [
  { key: 'product', header: 'restoran.col_product', cell: line => line.product_name, kind: 'grow' },
  {
    key: 'quantity',
    header: 'restoran.col_quantity',
    cell: line => formatQuantity(line.quantity_milliunit),
    kind: 'number',
  },
  { key: 'price', header: 'restoran.col_unit_price', cell: line => <Price line={line} />, kind: 'number' },
]

/** Sells some units as a sale of their own. Their boxes stand outside the form, so Enter there takes no money. */
export function PayItemsDialog({ seenKurus }: PayDialogProps) {
  const t = useT()
  const { tab } = useEditor()
  // Holds raw text rather than numbers, so a half-typed or wrong quantity stays in its box while
  // the refusal explains it.
  const [typed, setTyped] = useState<TypedUnits>({})
  const unpaid = unpaidLines(tab)
  // Worked out anew on each render from the lines still unpaid. Text typed for a line that has
  // since been paid elsewhere is therefore ignored, and the amount shown is the same one that
  // `onConfirm` sends.
  const { lines, dueKurus, refusal } = readSelection(unpaid, typed)

  const unitsBox = (line: TabItem) => {
    // Copies the other lines' texts; without the spread, typing in one box would empty the rest.
    const setUnits = (text: string) => setTyped({ ...typed, [line.id]: text })
    return (
      <div className="units">
        <QuantityInput
          aria-label={`${t('restoran.split_pay_qty')} ${line.product_name}`}
          // The styles mark the rows whose placeholder no longer shows.
          placeholder=" "
          value={typed[line.id] ?? ''}
          onChange={setUnits}
        />
        <button type="button" className="btn" onClick={() => setUnits(quantityInputText(line.quantity_milliunit))}>
          {t('restoran.split_pay_all')}
        </button>
      </div>
    )
  }

  return (
    <PaymentDialog
      title={t('restoran.split_title', { table: tab.table_no })}
      choice={
        <div>
          <p className="hint">{t('restoran.split_hint')}</p>
          <DataTable
            height="fill"
            columns={[
              ...LINE_COLUMNS,
              { key: 'units', header: 'restoran.split_pay_qty', cell: unitsBox, kind: 'number' },
            ]}
            rows={unpaid}
          />
        </div>
      }
      seenKurus={seenKurus}
      dueKurus={dueKurus}
      refusal={refusal}
      confirmText={t('restoran.confirm_pay')}
      onConfirm={options =>
        api.restoran.payments.payItems(tab.id, lines, { ...options, expected_selected_kurus: dueKurus })
      }
    />
  )
}

/**
 * A discounted line also gets its gross amount, struck through, and its net amount beside the unit
 * price.
 */
function Price({ line }: { line: TabItem }) {
  return (
    <>
      {formatCurrency(line.unit_price_kurus)}
      {lineHasDiscount(line) && (
        <small>
          <s>{formatCurrency(line.gross_kurus)}</s> <b>{formatCurrency(line.net_kurus)}</b>
        </small>
      )}
    </>
  )
}
