import type { DiscountInput, TabItem } from '../../../shared/api/restoran'
import { MAX_REASON_LENGTH } from '../../../shared/api/restoran/tabs'
import { WHOLE_PERCENT_VALUE } from '../../../shared/tabLineMoney'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { MoneyField, QuantityField, SelectField, TextAreaField } from '../../kit/fields'
import { formatQuantity, parseQuantityToMilliunitOrZero, quantityInputText } from '../../utils/formatQuantity'
import { optionList } from '../../utils/labels'
import { formatCurrency, parseAmountToKurusOrZero } from '../../utils/money'
import { useEditor } from '../tab/editor'
import { RestoranDialog } from './RestoranDialog'
import { useDialogForm } from './useDialogForm'

const TYPE_OPTIONS = optionList([
  ['percent', 'restoran.discount_type_percent'],
  ['amount', 'restoran.discount_type_amount'],
])

interface DiscountDialogProps {
  title: string
  /** The most that a discount by amount may be. */
  maxKurus: number
  onConfirm: (discount: DiscountInput) => Promise<unknown>
}

/** Both kinds of value are read as hundredths: 12.5 is 12.5 % or 12.50. */
export function DiscountDialog({ title, maxKurus, onConfirm }: DiscountDialogProps) {
  const t = useT()
  const form = useDialogForm({
    initial: { type: 'percent' as DiscountInput['type'], value: '', note: '' },
    check: ({ type, value }) => ({ value: discountError({ type, value: parseAmountToKurusOrZero(value) }, maxKurus) }),
    save: ({ type, value, note }) =>
      onConfirm({ type, value: parseAmountToKurusOrZero(value), note: note.trim() || undefined }),
  })
  return (
    <RestoranDialog title={title} form={form} confirmText={t('restoran.discount_apply')}>
      <SelectField {...form.field('type')} label={t('restoran.discount_type')} options={TYPE_OPTIONS} />
      <MoneyField {...form.field('value')} label={t('restoran.discount_value')} />
      <TextAreaField {...form.field('note')} label={t('restoran.discount_note')} maxLength={MAX_REASON_LENGTH} isWide />
    </RestoranDialog>
  )
}

export function CompDialog({ line }: { line: TabItem }) {
  const t = useT()
  const { show } = useEditor()
  const form = useDialogForm({
    initial: { quantity: quantityInputText(line.quantity_milliunit), note: '' },
    check: ({ quantity }) => {
      const milliunit = parseQuantityToMilliunitOrZero(quantity)
      if (milliunit > 0 && milliunit <= line.quantity_milliunit) return {}
      return { quantity: t('restoran.comp_qty_invalid', { max: formatQuantity(line.quantity_milliunit) }) }
    },
    save: ({ quantity, note }) =>
      api.restoran.discounts
        .compLine(line.id, {
          quantity_milliunit: parseQuantityToMilliunitOrZero(quantity),
          note: note.trim() || undefined,
        })
        .then(show),
  })
  return (
    <RestoranDialog
      title={t('restoran.comp_title', { name: line.product_name })}
      form={form}
      confirmText={t('restoran.comp_confirm')}
    >
      <QuantityField {...form.field('quantity')} label={t('restoran.comp_quantity')} />
      <TextAreaField {...form.field('note')} label={t('restoran.comp_note')} maxLength={MAX_REASON_LENGTH} isWide />
    </RestoranDialog>
  )
}

function discountError({ type, value }: DiscountInput, maxKurus: number): string | undefined {
  if (value <= 0) return t('restoran.discount_invalid')
  if (type === 'percent') return value > WHOLE_PERCENT_VALUE ? t('restoran.discount_percent_range') : undefined
  return value > maxKurus ? t('restoran.discount_amount_exceeds', { max: formatCurrency(maxKurus) }) : undefined
}
