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

/** The exact label first, then those that begin with the text, and all that hold it. */
function findOptions(options: readonly PickerOption[], query: string): readonly PickerOption[] {
  if (!query) return options
  const folded = foldText(query)
  const ranks: PickerOption[][] = [[], [], []]
  for (const option of options) {
    const label = foldText(option.label)
    if (label === folded) ranks[0]!.push(option)
    else if (label.startsWith(folded)) ranks[1]!.push(option)
    else if (label.includes(folded)) ranks[2]!.push(option)
  }
  return ranks.flat()
}
