import type { ComponentProps, ComponentPropsWithRef } from 'react'
import { searchedSince } from '../utils/dates'
import { normalizeQuantityInput } from '../utils/formatQuantity'
import type { Option } from '../utils/labels'
import { zeroAmountText } from '../utils/money'
import { CalendarInput } from './CalendarInput'

/** Controls without a label of their own, for `FormField`, filters and table cells. Each holds its value as text. */

export type InputProps<Element extends 'input' | 'select' | 'textarea' = 'input'> = Omit<
  ComponentPropsWithRef<Element>,
  'value' | 'onChange'
> & {
  value: string
  /** Written as a method, so that a field of a narrower type, such as the choices of a select, fits too. */
  onChange(value: string): void
}

export function TextInput({ onChange, ...rest }: InputProps) {
  return <input autoComplete="off" {...rest} onChange={event => onChange(event.target.value)} />
}

export function TextArea({ onChange, ...rest }: InputProps<'textarea'>) {
  return <textarea rows={2} {...rest} onChange={event => onChange(event.target.value)} />
}

/** An amount as typed; `parseAmountToKurus` reads it. */
export function MoneyInput(props: InputProps) {
  return <TextInput className="money" inputMode="decimal" placeholder={zeroAmountText()} {...props} />
}

/** A quantity as typed, with either mark for the decimals; `parseQuantityToMilliunit` reads it. */
export function QuantityInput({ onChange, ...rest }: InputProps) {
  return (
    <TextInput
      className="money"
      inputMode="decimal"
      {...rest}
      onChange={text => onChange(normalizeQuantityInput(text))}
    />
  )
}

/** A count as typed; `parseWholeNumber` reads it. */
export function WholeNumberInput(props: InputProps) {
  return <TextInput className="money" inputMode="numeric" {...props} />
}

/** A percentage as typed; `parseRate` reads it. */
export function RateInput(props: InputProps) {
  return <TextInput className="money" inputMode="decimal" placeholder="0" {...props} />
}

type CalendarProps = InputProps & Pick<ComponentProps<typeof CalendarInput>, 'ahead' | 'since'>

/** A business date, YYYY-MM-DD. */
export function DateInput(props: CalendarProps) {
  return <CalendarInput {...props} type="date" />
}

/** YYYY-MM */
export function MonthInput(props: CalendarProps) {
  return <CalendarInput {...props} type="month" />
}

type SelectProps = InputProps<'select'> & {
  options: readonly Option[]
  /** The first choice, whose value is the empty text: "All types", "Select". */
  emptyLabel?: string
}

export function Select({ options, emptyLabel, onChange, ...rest }: SelectProps) {
  return (
    <select {...rest} onChange={event => onChange(event.target.value)}>
      {emptyLabel !== undefined && <option value="">{emptyLabel}</option>}
      {options.map(({ value, label }) => (
        <option key={value} value={value}>
          {label}
        </option>
      ))}
    </select>
  )
}

interface DateRangeInputProps {
  from: string
  to: string
  onChange: (from: string, to: string) => void
  fromLabel: string
  toLabel: string
}

/** From and to as one control of a toolbar; the labels are for screen readers and tooltips. */
export function DateRangeInput({ from, to, onChange, fromLabel, toLabel }: DateRangeInputProps) {
  const lastYear = searchedSince()
  // Whoever looks through an earlier year, month by month, stays in it.
  const standing = from || to
  const earlierYear = standing && standing < lastYear ? `${standing.slice(0, 4)}-01-01` : undefined
  return (
    <span className="pair">
      <DateInput
        aria-label={fromLabel}
        title={fromLabel}
        ahead={0}
        since={earlierYear}
        value={from}
        onChange={value => onChange(value, to)}
      />
      <DateInput
        aria-label={toLabel}
        title={toLabel}
        ahead={0}
        since={from && from < lastYear ? from : (earlierYear ?? lastYear)}
        value={to}
        onChange={value => onChange(from, value)}
      />
    </span>
  )
}
