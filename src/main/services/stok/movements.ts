import type { DateRange, Done } from '../../../shared/api/contract'
import type { ProductStockSummary, StockMovement, StockMovementInput } from '../../../shared/api/stok'
import { MOVEMENT_TYPE_KEYS } from '../../../shared/labels'
import { statement } from '../../database/db'
import { dayRange, filterList, readList } from '../../database/lists'
import { markCancelled } from '../../database/rows'
import { t } from '../../i18n'
import { getProductStock, insertMovement } from './ledger'
import { assertQuantity, getProductById, requireProduct } from './products'

const MOVEMENT_TYPES = Object.keys(MOVEMENT_TYPE_KEYS)

export function listStockMovements(productId: number): StockMovement[] {
  return statement<StockMovement>(
    'SELECT * FROM stock_movements WHERE product_id = ? AND is_deleted = 0 ORDER BY movement_date DESC, id DESC',
  ).all(productId)
}

type MovementLine = Pick<StockMovement, 'movement_date' | 'movement_type' | 'quantity_milliunit' | 'description'>

/** The live movements of all products, oldest first. They run into hundreds of thousands, hence so few columns. */
export function listAllStockMovements(range: DateRange = {}): (MovementLine & { product_name: string })[] {
  const { conditions, values } = filterList(dayRange('movement_date', range))
  return readList(
    `SELECT movement_date, movement_type, quantity_milliunit, description, product.name AS product_name
     FROM stock_movements AS movement JOIN products AS product ON product.id = movement.product_id
     WHERE movement.is_deleted = 0 AND is_cancelled = 0${conditions} ORDER BY movement_date, movement.id`,
    values,
  )
}

export function getProductStockSummary(productId: number): ProductStockSummary | null {
  const product = getProductById(productId)
  if (!product) return null
  const { current_stock_milliunit: currentStockMilliunit, critical_stock_milliunit: criticalStockMilliunit } = product
  return {
    product,
    currentStockMilliunit,
    criticalStockMilliunit,
    isCritical: currentStockMilliunit <= criticalStockMilliunit,
  }
}

/** `source_type` marks the movements of sales and purchases, which only those documents may take back. */
export function createStockMovement(
  data: StockMovementInput & { source_type?: StockMovement['source_type'] },
  { allowNegativeStock = false } = {},
): StockMovement {
  const { movement_type: type, movement_date: date } = data
  if (!MOVEMENT_TYPES.includes(type)) throw new Error(t('errCore.stok_movement_type_invalid'))
  const milliunit = Number(data.quantity_milliunit)
  assertQuantity(milliunit)
  if (type === 'adjustment' && milliunit === 0) throw new Error(t('errCore.stok_adjustment_zero'))
  if (type !== 'adjustment' && milliunit <= 0) throw new Error(t('errCore.stok_quantity_positive'))
  if (!date) throw new Error(t('errCore.stok_date_required'))
  const product = requireProduct(data.product_id)
  const takesMilliunit = type === 'adjustment' ? -milliunit : type === 'out' || type === 'fire' ? milliunit : 0
  const mayGoNegative = allowNegativeStock && type !== 'adjustment'
  if (takesMilliunit > 0 && !mayGoNegative && takesMilliunit > getProductStock(product.id)) {
    throw new Error(t('errCore.stok_stock_insufficient'))
  }
  return insertMovement({
    product_id: product.id,
    movement_type: type,
    quantity_milliunit: milliunit,
    unit: product.unit,
    description: data.description || null,
    movement_date: date,
    source_type: data.source_type || null,
  })
}

/** `allowSourced` is for sales and purchases that take back their own movements; they judge the resulting stock. */
export function cancelStockMovement(id: number, { allowSourced = false } = {}): Done {
  const movement = statement<StockMovement>('SELECT * FROM stock_movements WHERE id = ? AND is_deleted = 0').get(id)
  if (!movement) throw new Error(t('errCore.stok_movement_not_found'))
  if (movement.is_cancelled) throw new Error(t('errCore.stok_movement_already_cancelled'))
  if (!allowSourced) {
    if (movement.source_type) throw new Error(t('errCore.stok_movement_sourced_cancel'))
    const addedMilliunit = ['in', 'opening', 'adjustment'].includes(movement.movement_type)
      ? movement.quantity_milliunit
      : 0
    if (addedMilliunit > 0 && getProductStock(movement.product_id) < addedMilliunit) {
      throw new Error(t('errCore.stok_cancel_negative_stock'))
    }
  }
  markCancelled('stock_movements', id)
  return { success: true }
}
