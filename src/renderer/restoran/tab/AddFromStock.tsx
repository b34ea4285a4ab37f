import { type FormEvent, useRef, useState } from 'react'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Fold } from '../../kit/Fold'
import { FormField } from '../../kit/FormField'
import { QuantityInput } from '../../kit/inputs'
import { ProductSearchSelect } from '../../kit/ProductSearchSelect'
import { useAction } from '../../kit/useAction'
import { useRequest } from '../../kit/useRequest'
import { parseQuantityToMilliunitOrZero } from '../../utils/formatQuantity'
import { useEditor } from './editor'

/** For what is not on the menu. The products are many and seldom needed, so they are read when the fold opens. */
export function AddFromStock() {
  const t = useT()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Fold isOpen={isOpen} onToggle={() => setIsOpen(!isOpen)}>
        {t('restoran.add_from_stock')}
      </Fold>
      {isOpen && <StockForm />}
    </>
  )
}

function StockForm() {
  const t = useT()
  const { tab, change } = useEditor()
  const adding = useAction()
  const products = useRequest(api.stok.products.listChoices, [], 'restoran.load_error')
  const [productId, setProductId] = useState('')
  const [quantity, setQuantity] = useState('1')
  const picker = useRef<HTMLInputElement>(null)

  const add = (event: FormEvent) => {
    event.preventDefault()
    const line = { product_id: Number(productId), quantity_milliunit: parseQuantityToMilliunitOrZero(quantity) }
    if (!productId || line.quantity_milliunit <= 0) return
    void adding.run(async () => {
      if (!(await change(() => api.restoran.lines.add(tab.id, line)))) return
      setProductId('')
      setQuantity('1')
      picker.current?.focus()
    }, 'restoran.action_error')
  }

  return (
    <div>
      <form className="bar labels" noValidate onSubmit={add}>
        <FormField label={t('restoran.add_product')} error={products.error}>
          <ProductSearchSelect
            ref={picker}
            products={products.data ?? []}
            isLoading={products.isLoading}
            value={productId}
            onChange={setProductId}
          />
        </FormField>
        <FormField label={t('restoran.quantity')} className="units">
          <QuantityInput value={quantity} onChange={setQuantity} />
        </FormField>
        <button type="submit" className="btn" disabled={!productId}>
          {t('restoran.add')}
        </button>
      </form>
    </div>
  )
}
