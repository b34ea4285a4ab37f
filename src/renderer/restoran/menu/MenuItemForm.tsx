import type { MenuCategory, MenuItemInput, MenuItemRow } from '../../../shared/api/restoran'
import { MAX_MENU_NAME_LENGTH } from '../../../shared/api/restoran/menu'
import { api } from '../../api'
import { useT } from '../../i18n'
import { nonNegativeAmountError, rateError, requiredError } from '../../kit/checks'
import { Form } from '../../kit/Form'
import { FormField } from '../../kit/FormField'
import { MoneyField, SelectField, TextField } from '../../kit/fields'
import { RateInput } from '../../kit/inputs'
import { ProductSearchSelect } from '../../kit/ProductSearchSelect'
import { type FieldBinding, useForm } from '../../kit/useForm'
import { useRequest } from '../../kit/useRequest'
import type { VatSettings } from '../../kit/useVatSettings'
import { recordOption } from '../../utils/labels'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { formatRate, parseRate } from '../../utils/parseNumber'

const USUAL_RATES = ['0', '1', '10', '20']

interface MenuItemFormProps {
  /** Absent for a new one. */
  item?: MenuItemRow
  categories: readonly MenuCategory[]
  /** Where a new item starts. */
  startCategory?: MenuCategory
  vat: VatSettings
  onSaved: () => void
  onClose: () => void
}

export function MenuItemForm({ item, categories, startCategory, vat, onSaved, onClose }: MenuItemFormProps) {
  const t = useT()
  const products = useRequest(api.stok.products.listChoices, [], 'restoran.load_error')
  const linked = item?.stock_linked
    ? { id: item.product_id, name: item.product_name, vat_rate: item.product_vat_rate }
    : null
  const form = useForm({
    initial: {
      name: item?.name ?? '',
      category: String((item ? item.category_id : startCategory?.id) ?? ''),
      price: item ? formatKurus(item.price_kurus) : '',
      rate: item && item.vat_rate !== null ? formatRate(item.vat_rate) : '',
      product: String(linked?.id ?? ''),
    },
    check: ({ name, price, rate }) => ({
      name: requiredError(name, t('restoran.menu_name_required')),
      price:
        requiredError(price, t('restoran.menu_price_invalid')) ??
        nonNegativeAmountError(price, t('restoran.menu_price_invalid')),
      rate: vat.isEnabled ? rateError(rate, t('restoran.menu_vat_invalid')) : undefined,
    }),
    save: ({ name, category, price, rate, product }) => {
      const data: MenuItemInput = {
        name: name.trim(),
        price_kurus: parseAmountToKurusOrZero(price),
        // A category that was deleted under the open form shows as none, and is saved as that.
        category_id: categories.find(({ id }) => String(id) === category)?.id ?? null,
        stock_product_id: product ? Number(product) : null,
        // Left out while VAT is not tracked, so that a stored rate stays.
        ...(vat.isEnabled && { vat_rate: rate.trim() ? parseRate(rate) : null }),
      }
      return item ? api.restoran.menu.items.update(item.id, data) : api.restoran.menu.items.create(data)
    },
    onSaved: () => {
      onSaved()
      onClose()
    },
    failureText: 'restoran.action_error',
  })

  const { error: _, ...product } = form.field('product')
  // A linked product that is no longer active isn't offered, but its rate still counts.
  const productRate = [linked, ...(products.data ?? [])].find(choice => String(choice?.id) === product.value)?.vat_rate
  return (
    <div className="block">
      <Form
        form={form}
        title={t(item ? 'restoran.menu_edit_item' : 'restoran.menu_new_item')}
        loadError={vat.error}
        onCancel={onClose}
      >
        <TextField
          {...form.field('name')}
          label={t('restoran.menu_field_name')}
          maxLength={MAX_MENU_NAME_LENGTH}
          required
        />
        <SelectField
          {...form.field('category')}
          label={t('restoran.menu_field_category')}
          emptyLabel={t('restoran.menu_uncategorized')}
          options={categories.map(recordOption)}
        />
        <MoneyField {...form.field('price')} label={t('restoran.menu_field_price')} required />
        {vat.isEnabled && <VatField {...form.field('rate')} defaultRate={productRate ?? vat.defaultRate} />}
        <FormField
          label={t('restoran.menu_field_stock')}
          error={products.error}
          hint={t(product.value ? 'restoran.menu_stock_on_hint' : 'restoran.menu_stock_off_hint')}
        >
          <ProductSearchSelect
            {...product}
            products={products.data ?? []}
            isLoading={products.isLoading}
            stored={linked}
          />
          {product.value && (
            <button type="button" className="btn small quiet" onClick={() => product.onChange('')}>
              {t('restoran.menu_stock_clear')}
            </button>
          )}
        </FormField>
        {!vat.isEnabled && !vat.error && <p className="hint wide">{t('restoran.menu_vat_off_hint')}</p>}
      </Form>
    </div>
  )
}

function VatField({ defaultRate, error, ...rate }: FieldBinding<string> & { defaultRate: number }) {
  const t = useT()
  const chip = (text: string, label: string) => (
    <button
      key={text}
      type="button"
      className="chip"
      aria-pressed={rate.value === text}
      onClick={() => rate.onChange(text)}
    >
      {label}
    </button>
  )
  return (
    <FormField label={t('restoran.menu_field_vat')} hint={t('restoran.menu_vat_inclusive_hint')} error={error}>
      <RateInput {...rate} placeholder={t('restoran.menu_vat_placeholder', { rate: formatRate(defaultRate) })} />
      <div className="chips">
        {USUAL_RATES.map(value => chip(value, t('common.percent_value', { value })))}
        {chip('', t('restoran.menu_vat_default'))}
      </div>
    </FormField>
  )
}
