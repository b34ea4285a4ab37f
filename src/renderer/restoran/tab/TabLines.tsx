import { useLayoutEffect, useRef } from 'react'
import type { TabItem } from '../../../shared/api/restoran'
import { lineHasDiscount } from '../../../shared/tabLineMoney'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { QuantityInput } from '../../kit/inputs'
import { moveBetweenRows, useFocusInRows, useScrollingByKeyboard } from '../../kit/rowFocus'
import { StatusBadge } from '../../kit/StatusBadge'
import { formatQuantity, parseQuantityToMilliunitOrZero, quantityInputText } from '../../utils/formatQuantity'
import { unitLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { formatRate } from '../../utils/parseNumber'
import { useEditor } from './editor'
import { LineActions } from './LineActions'

/** Every line of the tab, paid ones too. */
export function TabLines({ quickNotes }: { quickNotes: readonly string[] }) {
  const t = useT()
  const { tab, isOwnAnswer } = useEditor()
  const isOpen = tab.status === 'open'
  const box = useRef<HTMLDivElement>(null)
  const onRowFocus = useFocusInRows(box)
  useScrollingByKeyboard(box)

  // What the cashier has added must be seen; a waiter's line must not move the rows under the pointer.
  const newestRow = useRef<HTMLTableRowElement>(null)
  const newestId = Math.max(0, ...tab.items.map(line => line.id))
  const knownId = useRef(newestId)
  useLayoutEffect(() => {
    if (isOwnAnswer && newestId > knownId.current) newestRow.current?.scrollIntoView?.({ block: 'nearest' })
    knownId.current = newestId
  }, [newestId, isOwnAnswer])

  // A figure that is cut, or that runs into the next one, reads as another figure.
  const longest = (textOf: (line: TabItem) => string) => Math.max(0, ...tab.items.map(line => textOf(line).length))
  const lengths = {
    '--quantity-length': longest(line => formatQuantity(line.quantity_milliunit)),
    '--price-length': longest(line => formatCurrency(line.unit_price_kurus)),
  }

  return (
    <div ref={box} className="table fill lines entry" style={lengths}>
      <table aria-label={t('restoran.tab_items_title')}>
        <thead>
          <tr>
            <th>{t('restoran.col_product')}</th>
            <th>{t('restoran.col_quantity')}</th>
            <th className="num">{t('restoran.col_unit_price')}</th>
            <th className="num">{t('restoran.col_total')}</th>
            <th className="hidden-text">{t('restoran.col_status')}</th>
            {isOpen && <th className="hidden-text">{t('restoran.col_actions')}</th>}
          </tr>
        </thead>
        <tbody onKeyDown={moveBetweenRows} onFocus={onRowFocus}>
          {tab.items.length === 0 && (
            <tr>
              <td className="empty" colSpan={isOpen ? 6 : 5}>
                {t('restoran.no_items')}
              </td>
            </tr>
          )}
          {tab.items.map(line => (
            <tr
              key={line.id}
              ref={line.id === newestId ? newestRow : undefined}
              className={isOpen ? rowClass(line) : undefined}
            >
              <ProductCell line={line} />
              <td>
                <div className="units">
                  {isOpen && !line.is_paid ? (
                    <LineQuantity line={line} />
                  ) : (
                    <span>{formatQuantity(line.quantity_milliunit)}</span>
                  )}{' '}
                  {unitLabel(line.unit)}
                </div>
              </td>
              <td className="num">{formatCurrency(line.unit_price_kurus)}</td>
              <AmountCell line={line} />
              <td>
                <LineStatus line={line} />
              </td>
              {isOpen && <td>{!line.is_paid && <LineActions line={line} quickNotes={quickNotes} />}</td>}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

function rowClass(line: TabItem): string | undefined {
  if (line.is_paid) return 'off'
  return line.cancel_request_status === 'pending' ? 'asked' : undefined
}

function ProductCell({ line }: { line: TabItem }) {
  const t = useT()
  const reason = line.cancel_request_reason ?? ''
  return (
    <td>
      <b>{line.product_name}</b>
      {line.item_note && <i>{line.item_note}</i>}
      {line.cancel_request_status === 'pending' && <strong>{t('restoran.cancel_request_pending', { reason })}</strong>}
      {line.cancel_request_status === 'rejected' && <i>{t('restoran.cancel_request_rejected', { reason })}</i>}
    </td>
  )
}

/** Leaving the field sends it. Raising a sent line orders the difference, so one text is never sent twice. */
function LineQuantity({ line }: { line: TabItem }) {
  const t = useT()
  const { typedQuantities, typeQuantity, dropTypedQuantities, change } = useEditor()
  const typed = typedQuantities[line.id]
  const isSending = useRef(false)

  const commit = async () => {
    if (typed === undefined || isSending.current) return
    const milliunit = parseQuantityToMilliunitOrZero(typed)
    if (milliunit <= 0 || milliunit === line.quantity_milliunit) return typeQuantity(line.id, undefined)
    isSending.current = true
    if (await change(() => api.restoran.lines.setQuantity(line.id, milliunit))) dropTypedQuantities()
    isSending.current = false
  }

  return (
    <QuantityInput
      aria-label={`${t('restoran.col_quantity')} ${line.product_name}`}
      value={typed ?? quantityInputText(line.quantity_milliunit)}
      onChange={text => typeQuantity(line.id, text)}
      onBlur={commit}
      onKeyDown={event => {
        if (event.key === 'Enter') event.currentTarget.blur()
        if (event.key === 'Escape') typeQuantity(line.id, undefined)
      }}
    />
  )
}

function AmountCell({ line }: { line: TabItem }) {
  if (!lineHasDiscount(line)) return <td className="sum">{formatCurrency(line.gross_kurus)}</td>
  return (
    <td className="sum">
      <s>{formatCurrency(line.gross_kurus)}</s>
      <b>{formatCurrency(line.net_kurus)}</b>
      <StatusBadge title={line.discount_note ?? undefined}>{discountText(line)}</StatusBadge>
    </td>
  )
}

function discountText(line: TabItem): string {
  if (line.is_comp) return t('restoran.comp_badge')
  if (line.discount_type === 'percent') {
    return t('restoran.discount_badge_percent', { value: formatRate(line.discount_value! / 100) })
  }
  return t('restoran.discount_badge_amount', { value: formatCurrency(line.discount_kurus) })
}

function LineStatus({ line }: { line: TabItem }) {
  const t = useT()
  if (line.is_paid) return <StatusBadge>{t('restoran.status_paid')}</StatusBadge>
  if (!line.sent_at) return <StatusBadge tone="info">{t('restoran.status_unsent')}</StatusBadge>
  if (line.kitchen_status !== 'ready') {
    return `${t('restoran.status_sent')} · ${t(`restoran.kitchen_ready_${line.kitchen_status ?? 'pending'}`)}`
  }
  return (
    <>
      {t('restoran.status_sent')} <StatusBadge tone="success">{t('restoran.kitchen_ready_item')}</StatusBadge>
    </>
  )
}
