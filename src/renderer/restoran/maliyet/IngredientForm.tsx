import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { Ingredient } from '../../../shared/api/restoran'
import { BP_PER_PERCENT, INGREDIENT_UNITS, wastePercentToBp } from '../../../shared/costRules'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Form } from '../../kit/Form'
import { MoneyField, RateField, SelectField } from '../../kit/fields'
import { useForm } from '../../kit/useForm'
import { unitLabel } from '../../utils/labels'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { formatRate, parseRate } from '../../utils/parseNumber'
import { nameError, priceError } from './checks'
import { unitOption } from './figures'
import { NameField } from './NameField'
import { PurchasePriceLookup } from './PurchasePriceLookup'

interface IngredientFormProps {
  /** Empty for a new one. */
  ingredient: Partial<Ingredient>
  onSaved: () => void
  onCancel: () => void
}

export function IngredientForm({ ingredient, onSaved, onCancel }: IngredientFormProps) {
  const t = useT()
  const { create, update } = api.restoran.maliyet.ingredients
  const { id, name = '', price_kurus, unit = 'kg', waste_bp } = ingredient
  const [isLookingUp, setIsLookingUp] = useState(false)
  /** Of the stock product whose price was taken. */
  const [stockUnit, setStockUnit] = useState<string>()
  const lookupButton = useRef<HTMLButtonElement>(null)
  const unitWarning = useRef<HTMLParagraphElement>(null)
  const form = useForm({
    initial: {
      name,
      price: id ? formatKurus(price_kurus) : '',
      unit,
      waste: waste_bp ? formatRate(waste_bp / BP_PER_PERCENT) : '',
    },
    check: values => ({
      name: nameError(values.name),
      price: priceError(values.price),
      waste: parseWaste(values.waste) === null ? t('restoran.err_maliyet_waste_invalid') : undefined,
    }),
    save: values => {
      const data = {
        name: values.name.trim(),
        price_kurus: parseAmountToKurusOrZero(values.price),
        unit: values.unit,
        waste_bp: parseWaste(values.waste)!,
      }
      return id ? update(id, data) : create(data)
    },
    onSaved,
    failureText: 'restoran.action_error',
  })

  return (
    <div className="cost-ingredient">
      <Form form={form} onCancel={onCancel}>
        <NameField {...form.field('name')} />
        <MoneyField {...form.field('price')} label={t('restoran.maliyet_field_price')} required />
        <SelectField
          {...form.field('unit')}
          label={t('restoran.maliyet_field_unit')}
          options={INGREDIENT_UNITS.map(unitOption)}
        />
        <RateField {...form.field('waste')} label={t('restoran.maliyet_field_waste')} />
        <div className="bar cost-head wide">
          <p className="hint">{t('restoran.maliyet_price_hint')}</p>
          <div className="push">
            <button
              ref={lookupButton}
              type="button"
              className="btn"
              aria-expanded={isLookingUp}
              onClick={() => setIsLookingUp(!isLookingUp)}
            >
              {t('restoran.maliyet_lookup_button')}
            </button>
          </div>
        </div>
        {isLookingUp && (
          <PurchasePriceLookup
            onUse={(priceKurus, unit) => {
              form.change({ price: formatKurus(priceKurus) })
              flushSync(() => setStockUnit(unit))
              unitWarning.current?.scrollIntoView?.({ block: 'nearest' })
            }}
            onClose={() => {
              setIsLookingUp(false)
              lookupButton.current?.focus()
            }}
          />
        )}
        {stockUnit && (
          <p ref={unitWarning} className="msg warning" role="status">
            {t('restoran.maliyet_lookup_unit_warning', { unit: unitLabel(stockUnit) })}
          </p>
        )}
      </Form>
    </div>
  )
}

function parseWaste(text: string): number | null {
  return wastePercentToBp(parseRate(text))
}
