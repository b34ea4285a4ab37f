import type { ComponentType } from 'react'
import { FormField, type FormFieldProps } from './FormField'
import {
  DateInput,
  MoneyInput,
  QuantityInput,
  RateInput,
  Select,
  TextArea,
  TextInput,
  WholeNumberInput,
} from './inputs'
import { SearchSelect } from './SearchSelect'
import type { FieldBinding } from './useForm'

/** A control with its label: `<MoneyField {...form.field('amount')} label={…} required />`. */
export const TextField = withLabel(TextInput)
export const TextAreaField = withLabel(TextArea)
export const MoneyField = withLabel(MoneyInput)
export const QuantityField = withLabel(QuantityInput)
export const WholeNumberField = withLabel(WholeNumberInput)
export const RateField = withLabel(RateInput)
export const DateField = withLabel(DateInput)
export const SelectField = withLabel(Select)
/** For long lists, such as accounts: the user narrows the choices by typing. */
export const SearchSelectField = withLabel(SearchSelect)

interface CheckFieldProps extends Partial<FieldBinding<boolean>> {
  label: string
  value: boolean
}

export function CheckField({ label, value, onChange, disabled, name }: CheckFieldProps) {
  return (
    <label className="check">
      <input
        type="checkbox"
        name={name}
        checked={value}
        disabled={disabled}
        onChange={event => onChange?.(event.target.checked)}
      />
      {label}
    </label>
  )
}

type LabelProps = Omit<FormFieldProps, 'className' | 'style'>

function withLabel<Props extends object>(Control: ComponentType<Props>) {
  return function Field({
    label,
    required,
    error,
    help,
    hint,
    isWide,
    ...control
  }: Omit<Props, keyof LabelProps> & LabelProps) {
    return (
      <FormField {...{ label, required, error, help, hint, isWide }}>
        <Control {...(control as unknown as Props)} />
      </FormField>
    )
  }
}
