import { useMemo } from 'react'
import { type DocumentDetail, type DocumentLine, documentDate, documentNo } from '../../shared/api/trade'
import { shownLineKurus } from '../../shared/lineAmounts'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { type Column, DataTable } from '../kit/DataTable'
import { Facts } from '../kit/Facts'
import { Loading } from '../kit/Loading'
import { MessageLine } from '../kit/MessageLine'
import { RecordBar } from '../kit/RecordBar'
import { CancelledBadge } from '../kit/StatusBadge'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useRecord } from '../kit/useRecord'
import { ViewFailure } from '../kit/ViewFailure'
import { formatDate, formatTimestamp } from '../utils/dates'
import { formatQuantityWithUnit } from '../utils/formatQuantity'
import { formatCurrency } from '../utils/money'
import type { OrderKind } from './kinds'
import { OrderSums } from './OrderSums'
import { PaymentBadge } from './orderLabels'

export function OrderDetail({ kind, id, onBack }: { kind: OrderKind; id: number; onBack: () => void }) {
  const t = useT()
  const { name, requests } = kind
  const { exportReceipt } = requests
  const { data: order, error: loadError, reload } = useRecord(requests.get, id, `${name}.detail_load_error`)
  const cancelling = useAction(reload)
  const printing = useAction()
  const { confirm, dialog } = useConfirm()

  const cancel = () =>
    confirm({
      title: t(`${name}.cancel_title`),
      message: t(`${name}.cancel_confirm`),
      confirmText: t('common.cancel_action'),
      onConfirm: () =>
        cancelling.run(() => requests.cancel(id).then(() => t(`${name}.cancelled_msg`)), `${name}.cancel_error`),
    })

  const error = loadError || cancelling.error || printing.error
  if (error) return <ViewFailure error={error} backLabel={t('cari.back_to_list')} onBack={onBack} />
  if (!order) return <Loading />
  return (
    <>
      {/* Cancel goes once it has been used; drawn anew, the bar takes up the focus again. */}
      <RecordBar key={order.is_cancelled} title={`${t(`${name}.detail_title`)} ${documentNo(order)}`} onBack={onBack}>
        {exportReceipt && (
          <button
            type="button"
            className="btn"
            disabled={printing.isBusy}
            aria-busy={printing.isBusy}
            onClick={() => printing.run(() => exportReceipt(id), 'satis.pdf_error')}
          >
            {t(printing.isBusy ? 'satis.pdf_generating' : 'satis.pdf_download')}
          </button>
        )}
        {!order.is_cancelled && (
          <button type="button" className="btn danger" onClick={cancel}>
            {t('common.cancel_action')}
          </button>
        )}
      </RecordBar>
      <MessageLine message={cancelling.message} />
      <Facts
        facts={[
          [t('common.invoice_no'), <b key="number">{documentNo(order)}</b>],
          [t('common.date'), formatDate(documentDate(order))],
          [t('menu.accounts'), order.cari_account_name],
          [t('kasa.payment_type'), <PaymentBadge key="payment" type={order.payment_type} />],
          [t('common.status'), <CancelledBadge key="status" isCancelled={order.is_cancelled === 1} />],
          [t('common.description'), order.description],
          [t(`${name}.created_at_label`), formatTimestamp(order.created_at)],
        ]}
      />
      <OrderLines kind={kind} order={order} />
      <p className="hint">{t(`${name}.stock_note`)}</p>
      {dialog}
    </>
  )
}

function OrderLines({ kind, order }: { kind: OrderKind; order: DocumentDetail }) {
  const t = useT()
  const vatInclusive = 'vat_inclusive' in order && order.vat_inclusive
  const columns = useMemo(() => lineColumns(vatInclusive), [vatInclusive])
  return (
    <Block title={t(`${kind.name}.products_title`)}>
      <DataTable<DocumentLine> columns={columns} rows={order.items} />
      <div className="bar">
        <div className="push">
          <OrderSums
            kind={kind}
            parts={vatInclusive ? [[t('satis.vat_included'), order.vat_total_kurus]] : []}
            totalKurus={order.total_kurus}
          />
        </div>
      </div>
    </Block>
  )
}

function lineColumns(vatInclusive: boolean): Column<DocumentLine>[] {
  return [
    { key: 'product', header: 'dashboard.product', cell: line => line.product_name, kind: 'grow' },
    {
      key: 'quantity',
      header: 'common.quantity',
      cell: line => formatQuantityWithUnit(line.quantity_milliunit, line.unit),
      kind: 'number',
    },
    { key: 'price', header: 'common.unit_price', cell: line => formatCurrency(line.unit_price_kurus), kind: 'number' },
    {
      key: 'total',
      header: 'common.total',
      cell: line => formatCurrency(shownLineKurus(line, { vatInclusive })),
      kind: 'amount',
    },
  ]
}
