import { foldText } from '../../shared/textFold'
import { useT } from '../i18n'
import type { InputProps } from './inputs'
import { Picker, type PickerOption } from './Picker'

type SearchSelectProps = InputProps & {
  options: readonly PickerOption[]
  /** The choice that means none. Without it the field can only change, not be emptied. */
  emptyLabel?: string
}

/** A select for long lists: typing narrows the choices, whatever their letter case. */
export function SearchSelect({ options, ...rest }: SearchSelectProps) {
  const t = useT()
  return (
    <Picker
      placeholder={rest.emptyLabel}
      {...rest}
      valueLabel={options.find(option => option.value === rest.value)?.label ?? ''}
      find={query => {
        const folded = foldText(query.trim())
        return options.filter(option => foldText(option.label).includes(folded))
      }}
      describe={option => option}
      noResultText={t('components.pss_no_result')}
      moreText={count => t('components.picker_more', { count })}
    />
  )
}
