import { type FormEvent, useEffect, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { ProductChoice } from '../../../shared/api/stok'
import type { DocumentDetail } from '../../../shared/api/trade'
import { calculateDocumentAmounts } from '../../../shared/lineAmounts'
import { type TextKey, useT } from '../../i18n'
import { FormFoot } from '../../kit/Form'
import { useForm } from '../../kit/useForm'
import { todayStr } from '../../utils/dates'
import type { OrderInput, OrderKind } from '../kinds'
import { OrderSums } from '../OrderSums'
import { HeaderFields, type Wording } from './HeaderFields'
import { LinesTable } from './LinesTable'
import { isCheckLocked, type OrderValues, type Refusal, refusalsOf, startValues, toOrderInput } from './orderFormState'
import { emptyOrderLine, lineField, type OrderLine, parseLine, rateOf, scannedLine, withLine } from './orderLines'
import { SCAN_FIELD, ScanField } from './ScanField'
import type { OrderChoices } from './useOrderChoices'

interface OrderFormProps {
  kind: OrderKind
  choices: OrderChoices
  /** The document that is edited. */
  stored?: DocumentDetail
  title: string
  submitLabel?: string
  wording: Wording
  saving: { beforeSave?: () => Promise<boolean>; save: (input: OrderInput) => Promise<unknown>; failureText?: TextKey }
  onClose: () => void
}

/** The fields, lines and totals of a sale or purchase, new or stored. */
export function OrderForm({ kind, choices, stored, title, submitLabel, wording, saving, onClose }: OrderFormProps) {
  const t = useT()
  const { vat, cashAccounts } = choices
  const [initial] = useState(() => startValues(stored))
  const form = useForm({
    ...saving,
    initial: { ...initial, date: stored ? initial.date : todayStr() },
    save: values => saving.save(toOrderInput(values, kind, cashAccounts)),
    onSaved: onClose,
  })
  const { values } = form
  const { lines } = values
  const products = useMemo(() => withStoredProducts(choices.products, stored), [choices.products, stored])
  const pricing = { priceField: kind.priceField, vat }
  // A document that was saved with VAT keeps it after tracking is switched off.
  const showsVat = vat.isEnabled || Boolean(stored?.items.some(line => line.vat_rate > 0))
  const hasScanner = kind.hasScanner && !stored

  const element = useRef<HTMLFormElement>(null)
  const addButton = useRef<HTMLButtonElement>(null)
  const control = (name: string) => element.current?.querySelector<HTMLElement>(`[name="${name}"]`)
  useEffect(() => control(hasScanner ? SCAN_FIELD : 'date')?.focus(), [hasScanner])

  // A cell has no room for a text, so a refusal stands in the error line, until something is changed.
  const [refused, setRefused] = useState<Refusal & { values: OrderValues }>()
  const refusal = refused?.values === values ? refused : undefined
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (vat.error) return
    const [first] = refusalsOf(values, { checkLocked: isCheckLocked(stored) })
    if (!first) return form.submit(event)
    form.setError('')
    setRefused({ ...first, values })
    control(first.field)?.focus()
  }

  /** Draws the lines at once, and answers the first control of one of them. */
  const showLines = (next: OrderLine[], line: OrderLine) => {
    flushSync(() => form.change({ lines: next }))
    return control(lineField(line, 'product_id'))
  }
  const scan = (product: ProductChoice) => {
    const line = scannedLine(lines, product, pricing)
    showLines(withLine(lines, line), line)?.scrollIntoView?.({ block: 'nearest' })
  }
  const addLine = () => {
    const line = emptyOrderLine(rateOf(undefined, vat))
    showLines([...lines, line], line)?.focus()
  }
  const removeLine = (line: OrderLine) => {
    form.change({ lines: lines.filter(other => other !== line) })
    // Not a neighbour's product, which the next scan would replace.
    ;(control(SCAN_FIELD) ?? addButton.current)?.focus()
  }

  const { subtotalKurus, vatTotalKurus, totalKurus } = calculateDocumentAmounts(lines.map(parseLine))
  const parts: [string, number][] = [
    [`${t('common.subtotal')}:`, subtotalKurus],
    [`${t('common.vat')}:`, vatTotalKurus],
  ]
  return (
    <form ref={element} className="trade fit" noValidate onSubmit={submit}>
      <h2>{title}</h2>
      <HeaderFields {...{ kind, form, wording, stored, cashAccounts }} />
      <div className="bar">
        <h3>{t(`${kind.name}.products_title`)}</h3>
        {hasScanner && <ScanField choices={choices} disabled={form.isBusy} onScan={scan} />}
      </div>
      <LinesTable
        {...{ lines, products, pricing, showsVat }}
        refusedField={refusal?.field}
        disabled={form.isBusy}
        onChange={line => form.change({ lines: withLine(lines, line) })}
        onRemove={removeLine}
      />
      <footer>
        <button ref={addButton} type="button" className="btn small" disabled={form.isBusy} onClick={addLine}>
          {t(`${kind.name}.add_product`)}
        </button>
        <OrderSums kind={kind} parts={showsVat ? parts : []} totalKurus={totalKurus} />
        <FormFoot
          form={form}
          submitLabel={submitLabel}
          loadError={vat.error}
          error={refusal?.message || form.error || choices.error}
          onCancel={onClose}
        />
      </footer>
    </form>
  )
}

/** A product that was deactivated since stays a choice, as the document has it. */
function withStoredProducts(active: readonly ProductChoice[], stored?: DocumentDetail): readonly ProductChoice[] {
  if (!stored) return active
  const products = new Map(active.map(product => [product.id, product]))
  for (const { product_id: id, product_name: name, unit, unit_price_kurus: price, vat_rate } of stored.items) {
    if (products.has(id)) continue
    const prices = { sale_price_kurus: price, purchase_price_kurus: price }
    products.set(id, { id, name, unit, sku: null, barcode: null, vat_rate, ...prices })
  }
  return [...products.values()]
}
