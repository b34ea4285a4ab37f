import { useEffect } from 'react'
import type { MovementType } from '../../shared/api/stok'
import { MOVEMENT_TYPE_KEYS } from '../../shared/labels'
import { api } from '../api'
import { t, useT } from '../i18n'
import { Form } from '../kit/Form'
import { DateField, QuantityField, SelectField, TextField } from '../kit/fields'
import { type EntryFormState, useEntryForm } from '../kit/useEntryForm'
import { todayStr } from '../utils/dates'
import { parseQuantityToMilliunitOrZero } from '../utils/formatQuantity'
import { optionList, unitLabel } from '../utils/labels'

/** The opening stock belongs to the product's own form. */
const TYPE_OPTIONS = optionList(Object.entries(MOVEMENT_TYPE_KEYS).filter(([type]) => type !== 'opening'))

interface MovementFormValues {
  movement_type: MovementType
  quantity: string
  description: string
  movement_date: string
}

export function useMovementForm(productId: number, onAdded: () => void): EntryFormState<MovementFormValues> {
  return useEntryForm({
    start: emptyMovementForm,
    amount: 'quantity',
    check: values => ({ quantity: movementQuantityError(values) }),
    save: ({ movement_type, quantity, description, movement_date }) =>
      api.stok.movements.create({
        product_id: productId,
        movement_type,
        quantity_milliunit: parseQuantityToMilliunitOrZero(quantity),
        description: description.trim() || null,
        movement_date,
      }),
    onSaved: onAdded,
    failureText: 'stok.movement_add_error',
  })
}

interface MovementFormProps {
  form: EntryFormState<MovementFormValues>
  unit: string
  /** Grows each time the user asks for an adjustment. */
  adjustmentCalls: number
}

export function MovementForm({ form, unit, adjustmentCalls }: MovementFormProps) {
  const t = useT()
  const { kindField, amountField: quantityField } = form
  // The focus also brings the form into sight.
  useEffect(() => {
    if (adjustmentCalls > 0) form.change({ movement_type: 'adjustment' })
    quantityField.current?.focus()
  }, [adjustmentCalls])

  const suffix = form.values.movement_type === 'adjustment' ? t('stok.quantity_adjustment_suffix') : ''
  return (
    <Form form={form} submitLabel={t('stok.movement_add')}>
      <SelectField
        {...form.field('movement_type')}
        ref={kindField}
        label={t('stok.movement_type')}
        options={TYPE_OPTIONS}
      />
      <QuantityField
        {...form.field('quantity')}
        ref={quantityField}
        label={t('stok.quantity_unit', { unit: unitLabel(unit) }) + suffix}
        placeholder="0"
      />
      <DateField {...form.field('movement_date')} label={t('common.date')} />
      <TextField {...form.field('description')} label={t('common.description')} />
    </Form>
  )
}

function emptyMovementForm(): MovementFormValues {
  return { movement_type: 'in', quantity: '', description: '', movement_date: todayStr() }
}

function movementQuantityError({ movement_type, quantity }: MovementFormValues): string | undefined {
  const milliunit = parseQuantityToMilliunitOrZero(quantity)
  if (movement_type === 'adjustment') return milliunit === 0 ? t('stok.adjustment_zero') : undefined
  return milliunit > 0 ? undefined : t('stok.quantity_positive')
}
