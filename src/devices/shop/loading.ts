import type { ProductsAnswer, ShopInfo } from '../../shared/api/lan/shop'
import { ReadSeries, type Reload } from '../common/call'
import { call, state } from './state'

const TURKISH = new Intl.Collator('tr')

const infoReads = new ReadSeries()
const productReads = new ReadSeries()

export async function loadInfo(reload: Reload = {}): Promise<void> {
  const info = await call<ShopInfo>('/api/shop/info', { ...reload, series: infoReads })
  if (!info) return
  state.info = info
  state.redraw()
  await loadAll(reload)
}

/** By name, so that the rows keep their places after a sale. */
export async function loadAll(reload: Reload = {}): Promise<void> {
  if (state.view === 'recent') return
  const answer = await call<ProductsAnswer>('/api/shop/products', { ...reload, series: productReads })
  if (!answer) return
  state.allProducts = answer.products.sort((a, b) => TURKISH.compare(a.name, b.name))
  state.redraw()
}
