import { useMemo } from 'react'
import { foldText } from '../../shared/textFold'
import { useT } from '../i18n'
import { Picker, type PickerOption } from './Picker'

interface SearchableProduct {
  id: number
  name: string
  sku: string | null
  barcode: string | null
}

interface ProductSearchSelectProps extends Omit<React.ComponentPropsWithRef<'input'>, 'value' | 'onChange'> {
  products: readonly SearchableProduct[]
  /** The chosen product's id; empty for none. */
  value: number | string
  onChange: (productId: string) => void
  /** What the record has now. It stays a choice even if the product is no longer active. */
  stored?: { id: number; name: string } | null
  isLoading?: boolean
}

/** Finds a product by name, SKU or barcode; a scanned barcode followed by Enter chooses its product. */
export function ProductSearchSelect({ products: active, stored, value, ...rest }: ProductSearchSelectProps) {
  const t = useT()
  const { id, name = '' } = stored ?? {}
  const products = useMemo(
    () =>
      !id || active.some(product => product.id === id) ? active : [...active, { id, name, sku: null, barcode: null }],
    [active, id, name],
  )
  const describe = ({ id, name, sku, barcode }: SearchableProduct): PickerOption => ({
    value: String(id),
    label: name,
    detail: [sku && t('components.pss_sku', { sku }), barcode && t('components.pss_barcode', { barcode })]
      .filter(Boolean)
      .join(' · '),
  })
  return (
    <Picker
      placeholder={t('components.pss_placeholder')}
      {...rest}
      value={String(value)}
      valueLabel={products.find(product => String(product.id) === String(value))?.name ?? ''}
      find={query => findProducts(products, query)}
      describe={describe}
      emptyLabel={t('components.pss_empty')}
      moreText={count => t('components.pss_more', { count })}
    />
  )
}

/** The exact barcode first, then the exact SKU, the exact name, names that begin with the text, and all that hold it. */
export function findProducts<Product extends SearchableProduct>(
  products: readonly Product[],
  query: string,
): Product[] {
  const typed = query.trim()
  if (!typed) return [...products]
  const folded = foldText(typed)
  const ranks: Product[][] = [[], [], [], [], []]
  for (const product of products) {
    const name = foldText(product.name)
    const sku = foldText(product.sku)
    if (product.barcode === typed) ranks[0]!.push(product)
    else if (sku === folded) ranks[1]!.push(product)
    else if (name === folded) ranks[2]!.push(product)
    else if (name.startsWith(folded)) ranks[3]!.push(product)
    else if (name.includes(folded) || sku.includes(folded)) ranks[4]!.push(product)
  }
  return ranks.flat()
}
