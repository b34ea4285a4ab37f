import type { Done } from '../../shared/api/contract'
import { PAYMENT_TYPES, type ShopRecentSale } from '../../shared/api/lan/shop'
import { el, notice, showParts } from '../common/dom'
import { t } from '../common/texts'
import { loadInfo } from './loading'
import { call, message, money, state } from './state'

const card = el('section.recent')

export function renderRecentCard(): HTMLElement {
  const { recent, currency } = state.info
  showParts(card, [
    { key: 'title', draw: () => el('h2', {}, t('shop_tab_recent')) },
    ...recent.map(sale => ({ key: [sale, currency], draw: () => renderSale(sale) })),
    recent.length === 0 && { key: null, draw: () => notice(t('shop_recent_empty')) },
  ])
  return card
}

function renderSale(sale: ShopRecentSale): HTMLElement {
  // The desk can write a deli sale too, and knows more ways to pay.
  const type = PAYMENT_TYPES.find(type => type === sale.payment_type)
  return el(
    sale.cancelled ? 'div.sale.cancelled' : 'div.sale',
    {},
    el('b', {}, type ? `${sale.sale_no}  ${t(`shop_pay_${type}`)}` : sale.sale_no),
    el('b.sum', {}, money(sale.total_kurus)),
    sale.cancelled && el('span.badge.danger', {}, t('shop_cancelled_badge')),
    sale.cancellable && el('button.btn.danger', { onclick: () => cancelRecent(sale) }, t('shop_cancel_sale')),
  )
}

async function cancelRecent({ id, sale_no }: ShopRecentSale): Promise<void> {
  if (!confirm(t('shop_cancel_confirm', { no: sale_no }))) return
  const done = await call<Done>(`/api/shop/sales/${id}/cancel`, { key: `cancel|${id}` })
  if (done) message.show(t('shop_sale_cancelled'), 'success')
  // After a failure too: the list shows whether the sale is cancelled after all.
  loadInfo({ isQuiet: true })
}
