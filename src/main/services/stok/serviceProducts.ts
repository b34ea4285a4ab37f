import { insertRow, updateRow } from '../../database/rows'

/** The cards behind menu items without stock: they can be sold, hold no stock and stand in no stock list. */

interface Service {
  name: string
  price_kurus: number
}

export function createServiceProduct({ name, price_kurus }: Service): number {
  return insertRow('products', { name, unit: 'adet', sale_price_kurus: price_kurus, is_service: 1 })
}

export function updateServiceProduct(id: number, { name, price_kurus }: Service): void {
  updateRow('products', id, { name, sale_price_kurus: price_kurus })
}
