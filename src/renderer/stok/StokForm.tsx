import type { ProductRecord } from '../../shared/api/stok'
import { api } from '../api'
import { useT } from '../i18n'
import { Form } from '../kit/Form'
import { MoneyField, QuantityField, RateField, SelectField, TextField } from '../kit/fields'
import { Loading } from '../kit/Loading'
import { useConfirm } from '../kit/useConfirm'
import { useForm } from '../kit/useForm'
import { useRecord } from '../kit/useRecord'
import { useVatSettings, type VatSettings } from '../kit/useVatSettings'
import { parseQuantityToMilliunitOrZero } from '../utils/formatQuantity'
import { UNIT_OPTIONS, withStoredOption } from '../utils/labels'
import { getCurrencySymbol } from '../utils/money'
import { formatRate } from '../utils/parseNumber'
import { BarcodeField } from './BarcodeField'
import { checkProductForm, EMPTY_PRODUCT_FORM, toProductFormValues, toProductInput } from './productFormState'

interface StokFormProps {
  /** Absent for a new product. */
  productId?: number
  onSaved: (productId: number) => void
  onCancel: () => void
  onGoToDetail: (productId: number) => void
}

export function StokForm(props: StokFormProps) {
  const product = useRecord(api.stok.products.get, props.productId, 'stok.load_error_item')
  const vat = useVatSettings()
  if (product.isLoading || !vat) return <Loading />
  return <ProductFields {...props} stored={product.data} vat={vat} />
}

interface ProductFieldsProps extends StokFormProps {
  stored: ProductRecord | undefined
  vat: VatSettings
}

function ProductFields({ productId, onSaved, onCancel, onGoToDetail, stored, vat }: ProductFieldsProps) {
  const t = useT()
  const { leave, dialog } = useConfirm()
  const isNew = productId === undefined
  const initial = stored ? toProductFormValues(stored) : EMPTY_PRODUCT_FORM
  const form = useForm({
    initial,
    check: values => checkProductForm(values, vat.isEnabled),
    save: values => {
      const input = toProductInput(values, vat.isEnabled)
      if (!isNew) return api.stok.products.update(productId, input)
      const opening_stock_milliunit = parseQuantityToMilliunitOrZero(values.opening_stock)
      return api.stok.products.create({ ...input, opening_stock_milliunit })
    },
    onSaved: product => onSaved(product.id),
  })
  const symbol = getCurrencySymbol()

  const movementsButton = stored && (
    <button
      type="button"
      className="btn stok-far"
      disabled={form.isBusy}
      onClick={() => leave(() => onGoToDetail(stored.id), form.isDirty)}
    >
      {t('stok.go_to_movements')}
    </button>
  )
  return (
    <Form
      form={form}
      title={t(isNew ? 'stok.add_title' : 'stok.edit_title')}
      loadError={!isNew && !stored ? t('stok.load_error_item') : vat.error}
      onCancel={onCancel}
      buttons={movementsButton}
    >
      <TextField {...form.field('name')} label={t('stok.product_name')} required />
      <TextField {...form.field('sku')} label={t('stok.sku')} />
      <BarcodeField {...form.field('barcode')} onFailure={form.setError} />
      <SelectField
        {...form.field('unit')}
        label={t('stok.unit_label')}
        options={withStoredOption(UNIT_OPTIONS, { value: initial.unit, label: initial.unit })}
        required
        {...(stored?.unit_locked && { disabled: true, hint: t('stok.unit_locked_hint') })}
      />
      <TextField {...form.field('category')} label={t('common.category')} />
      <MoneyField {...form.field('purchase_price')} label={t('stok.purchase_price', { symbol })} />
      <MoneyField {...form.field('sale_price')} label={t('stok.sale_price', { symbol })} />
      {vat.isEnabled && (
        <RateField
          {...form.field('vat_rate')}
          label={t('stok.vat_rate')}
          placeholder={t('stok.vat_rate_placeholder', { rate: formatRate(vat.defaultRate) })}
          hint={t('stok.vat_exclusive_hint')}
        />
      )}
      <QuantityField {...form.field('critical_stock')} label={t('stok.critical_level')} placeholder="0" />
      {isNew && <QuantityField {...form.field('opening_stock')} label={t('stok.opening_stock')} placeholder="0" />}
      <TextField {...form.field('notes')} label={t('common.notes')} isWide />
      {dialog}
    </Form>
  )
}
