import type { AccountsAnswer, ShopAccount } from '../../shared/api/lan/shop'
import { el, notice, showParts, textField } from '../common/dom'
import { openSheet } from '../common/sheet'
import { t } from '../common/texts'
import { paySale } from './booking'
import { focusScan } from './scanning'
import { call } from './state'
import { TypedSearch } from './typedSearch'

export function openCariModal(): void {
  const searches = new TypedSearch()
  const list = el('div.accounts')
  const field = textField(t('shop_cari_search'))
  field.oninput = () => {
    searches.drop()
    searches.afterPause(search)
  }
  openSheet({
    title: t('shop_cari_pick'),
    content: [field, list],
    cancelLabel: t('shop_cancel'),
    focus: field,
    onClose() {
      searches.drop()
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
}

function accountButton({ id, name }: ShopAccount): HTMLElement {
  return el('button.entry', { type: 'button', onclick: () => paySale('cari', id) }, el('b', {}, name))
}
