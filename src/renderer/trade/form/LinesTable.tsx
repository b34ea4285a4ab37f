import { memo, useMemo } from 'react'
import type { ProductChoice } from '../../../shared/api/stok'
import { calculateNetLineTotal } from '../../../shared/lineAmounts'
import { useT } from '../../i18n'
import { MoneyInput, QuantityInput, RateInput } from '../../kit/inputs'
import { ProductSearchSelect } from '../../kit/ProductSearchSelect'
import { useLatest } from '../../kit/useLatest'
import { unitLabel } from '../../utils/labels'
import { formatCurrency, getCurrencySymbol } from '../../utils/money'
import { formatPercent, parseRate } from '../../utils/parseNumber'
import { lineField, type OrderLine, type Pricing, parseLine, withProduct } from './orderLines'

const VAT_RATE_PRESETS = [0, 10, 20]

interface LinesTableProps {
  lines: readonly OrderLine[]
  products: readonly ProductChoice[]
  pricing: Pricing
  showsVat: boolean
  refusedField: string | undefined
  disabled: boolean
  onChange: (line: OrderLine) => void
  onRemove: (line: OrderLine) => void
}

export function LinesTable({ lines, pricing, onChange, onRemove, ...shared }: LinesTableProps) {
  const t = useT()
  const { products, showsVat } = shared
  const productsById = useMemo(() => new Map(products.map(product => [String(product.id), product])), [products])
  const actions = useLatest<LineActions>({
    change: onChange,
    choose: (line, productId) => onChange(withProduct(line, productsById.get(productId), pricing)),
    remove: onRemove,
  })
  const priceLabel = t('components.order_edit_col_price', { symbol: getCurrencySymbol() })
  return (
    <div className="table fill entry">
      <table>
        <thead>
          <tr>
            <th className="grow">{t('dashboard.product')}</th>
            <th>{t('common.quantity')}</th>
            <th className="num">{priceLabel}</th>
            {showsVat && <th>{t('common.vat')}</th>}
            <th className="num">{t('common.total')}</th>
            <th className="acts">
              <span className="hidden-text">{t('common.actions')}</span>
            </th>
          </tr>
        </thead>
        <tbody>
          {lines.map(line => (
            <LineRow
              key={line.key}
              {...{ ...shared, line, priceLabel, actions }}
              unit={productsById.get(line.product_id)?.unit}
              isRemovable={lines.length > 1}
            />
          ))}
        </tbody>
      </table>
    </div>
  )
}

interface LineActions {
  change: (line: OrderLine) => void
  choose: (line: OrderLine, productId: string) => void
  remove: (line: OrderLine) => void
}

interface LineRowProps extends Pick<LinesTableProps, 'products' | 'showsVat' | 'refusedField' | 'disabled'> {
  line: OrderLine
  unit: string | undefined
  priceLabel: string
  isRemovable: boolean
  /** Always the same object, so that a key draws only the line that it changes. */
  actions: { readonly current: LineActions }
}

const LineRow = memo(function LineRow(props: LineRowProps) {
  const { line, unit, priceLabel, isRemovable, actions, products, showsVat, refusedField, disabled } = props
  const t = useT()
  const bind = (field: Exclude<keyof OrderLine, 'key'>, label: string) => ({
    name: lineField(line, field),
    value: line[field],
    onChange: (text: string) => actions.current.change({ ...line, [field]: text }),
    disabled,
    'aria-label': label,
    'aria-invalid': lineField(line, field) === refusedField || undefined,
  })
  return (
    <tr>
      <td className="grow">
        <ProductSearchSelect
          {...bind('product_id', t('dashboard.product'))}
          products={products}
          onChange={productId => actions.current.choose(line, productId)}
        />
      </td>
      <td>
        <div className="units">
          <QuantityInput {...bind('quantity', t('common.quantity'))} placeholder="0" />
          {unitLabel(unit)}
        </div>
      </td>
      <td className="num">
        <MoneyInput {...bind('unit_price', priceLabel)} />
      </td>
      {showsVat && (
        <td>
          <div className="units">
            <RateInput {...bind('vat_rate', t('common.vat_rate'))} />
            <div className="seg">
              {VAT_RATE_PRESETS.map(rate => (
                <button
                  key={rate}
                  type="button"
                  className="btn"
                  tabIndex={-1}
                  disabled={disabled}
                  aria-pressed={parseRate(line.vat_rate) === rate}
                  onClick={() => actions.current.change({ ...line, vat_rate: String(rate) })}
                >
                  {formatPercent(rate)}
                </button>
              ))}
            </div>
          </div>
        </td>
      )}
      <td className="sum">{formatCurrency(calculateNetLineTotal(parseLine(line)))}</td>
      <td className="acts">
        {isRemovable && (
          <button type="button" className="btn danger" disabled={disabled} onClick={() => actions.current.remove(line)}>
            {t('common.delete')}
          </button>
        )}
      </td>
    </tr>
  )
})
