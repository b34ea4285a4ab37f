import type { OpenTab, StockWarning, TabLine, TabSaleOptions } from '../../../../shared/api/restoran'
import { tableCaption } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { findProduct, getProductStock } from '../../stok/stokService'
import { createSale } from '../../trade/satisService'
import { assertUsableCashAccount } from './deposits'
import { buildVatRateResolver } from './vat'

/** The one road from a tab to the books. It runs in the caller's transaction and answers the sale's id. */
export function createSaleForLines(tab: OpenTab, lines: TabLine[], options: TabSaleOptions, prepaidKurus = 0): number {
  assertUsableCashAccount(options.cash_account_id, 'restoran.err_sale_cash_account_invalid')
  const rateOf = buildVatRateResolver(lines)
  const today = todayLocal()
  const sale = createSale(
    {
      sale_date: options.sale_date || today,
      payment_type: options.payment_type || 'cash',
      cari_account_id: options.cari_account_id,
      cash_account_id: options.cash_account_id,
      description: options.description || tableCaption('restoran.sale_description', tab.table_no),
      items: lines.map(line => ({
        product_id: line.product_id,
        quantity_milliunit: line.quantity_milliunit,
        unit_price_kurus: line.unit_price_kurus,
        discount_kurus: line.discount_kurus,
        is_comp: line.discount_type === 'comp' ? 1 : 0,
        vat_rate: rateOf(line),
      })),
    },
    {
      // The guests have had it, whatever the stock ledger says.
      allowNegativeStock: true,
      vatInclusive: true,
      prepaid_kurus: prepaidKurus,
      settle_date: prepaidKurus > 0 ? today : undefined,
    },
  )
  return sale.id
}

/** To be asked before the sale takes the goods out. */
export function computeStockWarnings(lines: TabLine[]): StockWarning[] {
  const requested = new Map<number, number>()
  for (const { product_id, quantity_milliunit } of lines) {
    requested.set(product_id, (requested.get(product_id) ?? 0) + quantity_milliunit)
  }
  return [...requested].flatMap(([productId, requestedMilliunit]) => {
    const product = findProduct(productId)
    if (product?.is_service) return []
    const availableMilliunit = getProductStock(productId)
    if (requestedMilliunit <= availableMilliunit) return []
    return {
      product_id: productId,
      product_name: product?.name ?? String(productId),
      requested_milliunit: requestedMilliunit,
      available_milliunit: availableMilliunit,
      resulting_milliunit: availableMilliunit - requestedMilliunit,
    }
  })
}
