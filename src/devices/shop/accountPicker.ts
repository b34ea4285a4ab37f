import type { AccountsAnswer, ShopAccount } from '../../shared/api/lan/shop'
import { ReadSeries } from '../common/call'
import { el, notice, showParts, textField } from '../common/dom'
import { openSheet } from '../common/sheet'
import { t } from '../common/texts'
import { paySale } from './booking'
import { focusScan } from './scanning'
import { call, SEARCH_DEBOUNCE_MS } from './state'

export function openCariModal(): void {
  const searches = new ReadSeries()
  let searchTimer: number | undefined
  const list = el('div.accounts')
  const field = textField(t('shop_cari_search'))
  field.oninput = () => {
    dropSearch()
    searchTimer = window.setTimeout(search, SEARCH_DEBOUNCE_MS)
  }
  openSheet({
    title: t('shop_cari_pick'),
    content: [field, list],
    cancelLabel: t('shop_cancel'),
    focus: field,
    onClose() {
      dropSearch()
      focusScan()
    },
  })
  search()

  async function search(): Promise<void> {
    const path = `/api/shop/cari?search=${encodeURIComponent(field.value.trim())}`
    const answer = await call<AccountsAnswer>(path, { series: searches })
    if (!answer) return
    showParts(list, [
      ...answer.accounts.map(account => ({ key: account, draw: () => accountButton(account) })),
      answer.accounts.length === 0 && { key: null, draw: () => notice(t('shop_no_results')) },
    ])
  }

  function dropSearch(): void {
    clearTimeout(searchTimer)
    searches.supersede()
  }
}

function accountButton({ id, name }: ShopAccount): HTMLElement {
  return el('button.entry', { type: 'button', onclick: () => paySale('cari', id) }, el('b', {}, name))
}
