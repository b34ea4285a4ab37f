import { foldText } from '../../shared/textFold'
import { useT } from '../i18n'
import type { InputProps } from './inputs'
import { Picker, type PickerOption } from './Picker'

type SearchSelectProps = InputProps & {
  options: readonly PickerOption[]
  /** The choice that means none. Without it the field can only change, not be emptied. */
  emptyLabel?: string
  isLoading?: boolean
}

/** A select for long lists: typing narrows the choices, whatever their letter case. */
export function SearchSelect({ options, ...rest }: SearchSelectProps) {
  const t = useT()
  return (
    <Picker
      placeholder={rest.emptyLabel}
      {...rest}
      valueLabel={options.find(option => option.value === rest.value)?.label ?? ''}
      find={query => findOptions(options, query)}
      describe={option => option}
      moreText={count => t('components.picker_more', { count })}
    />
  )
}

/** A name typed in full stands before the longer ones that hold it. */
function findOptions(options: readonly PickerOption[], query: string): readonly PickerOption[] {
  if (!query) return options
  const folded = foldText(query)
  const [exact, others]: [PickerOption[], PickerOption[]] = [[], []]
  for (const option of options) {
    const label = foldText(option.label)
    if (label === folded) exact.push(option)
    else if (label.includes(folded)) others.push(option)
  }
  return [...exact, ...others]
}
