import type { Product, ProductInput } from '../../shared/api/stok'
import { type TextKey, t } from '../i18n'
import { quantityError, rateError, requiredError } from '../kit/checks'
import type { FieldErrors } from '../kit/useForm'
import { parseQuantityToMilliunitOrZero, quantityInputText } from '../utils/formatQuantity'
import { formatKurusOrBlank, isInvalidAmount, parseAmountToKurus, parseAmountToKurusOrZero } from '../utils/money'
import { parseRate } from '../utils/parseNumber'

export const EMPTY_PRODUCT_FORM = {
  name: '',
  sku: '',
  barcode: '',
  unit: 'adet',
  category: '',
  purchase_price: '',
  sale_price: '',
  vat_rate: '',
  critical_stock: '',
  opening_stock: '',
  notes: '',
}
type ProductFormValues = typeof EMPTY_PRODUCT_FORM

export function toProductFormValues(product: Product): ProductFormValues {
  return {
    name: product.name,
    sku: product.sku ?? '',
    barcode: product.barcode ?? '',
    unit: product.unit || EMPTY_PRODUCT_FORM.unit,
    category: product.category ?? '',
    purchase_price: formatKurusOrBlank(product.purchase_price_kurus),
    sale_price: formatKurusOrBlank(product.sale_price_kurus),
    vat_rate: String(product.vat_rate ?? ''),
    critical_stock: product.critical_stock_milliunit ? quantityInputText(product.critical_stock_milliunit) : '',
    opening_stock: '',
    notes: product.notes ?? '',
  }
}

export function checkProductForm(values: ProductFormValues, hasVat: boolean): FieldErrors<ProductFormValues> {
  return {
    name: requiredError(values.name, t('stok.name_required')),
    unit: requiredError(values.unit, t('stok.unit_required')),
    purchase_price: priceError(values.purchase_price, 'stok.purchase_price_invalid', 'stok.purchase_price_negative'),
    sale_price: priceError(values.sale_price, 'stok.sale_price_invalid', 'stok.sale_price_negative'),
    vat_rate: hasVat ? rateError(values.vat_rate, t('stok.vat_rate_invalid')) : undefined,
    critical_stock: quantityError(values.critical_stock),
    opening_stock: quantityError(values.opening_stock),
  }
}

/** While VAT isn't tracked no rate is sent, so a product keeps the one it has. */
export function toProductInput(values: ProductFormValues, hasVat: boolean): ProductInput {
  return {
    name: values.name.trim(),
    sku: values.sku.trim() || null,
    barcode: values.barcode.trim() || null,
    unit: values.unit,
    category: values.category.trim() || null,
    purchase_price_kurus: parseAmountToKurus(values.purchase_price),
    sale_price_kurus: parseAmountToKurus(values.sale_price),
    ...(hasVat && { vat_rate: values.vat_rate.trim() ? parseRate(values.vat_rate) : null }),
    critical_stock_milliunit: parseQuantityToMilliunitOrZero(values.critical_stock),
    notes: values.notes.trim() || null,
  } satisfies Required<Omit<ProductInput, 'vat_rate'>>
}

function priceError(text: string, invalid: TextKey, negative: TextKey): string | undefined {
  if (isInvalidAmount(text)) return t(invalid)
  return parseAmountToKurusOrZero(text) < 0 ? t(negative) : undefined
}
