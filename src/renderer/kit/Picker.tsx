import { useCombobox } from 'downshift'
import { type ComponentPropsWithRef, useRef, useState } from 'react'
import { useMenuOverEverything } from './useMenuOverEverything'

export interface PickerOption {
  value: string
  label: string
  /** Stands pale beside the label. */
  detail?: string
}

interface PickerProps<Item> extends Omit<ComponentPropsWithRef<'input'>, 'value' | 'onChange'> {
  value: string
  /** What the field shows for the value while nobody types. */
  valueLabel: string
  onChange: (value: string) => void
  /** What matches a typed text, in order; everything for an empty one. */
  find: (query: string) => readonly Item[]
  describe: (item: Item) => PickerOption
  /** The choice that means none. Without it the field can only change, not be emptied. */
  emptyLabel?: string
  noResultText: string
  moreText: (count: number) => string
}

/** More would be slow to draw and useless to read. */
const MAX_SHOWN = 50

/** A text field that offers choices while the user types. The screens use `SearchSelect` and `ProductSearchSelect`. */
export function Picker<Item>(props: PickerProps<Item>) {
  const { value, valueLabel, onChange, find, describe, emptyLabel, noResultText, moreText, id, ...input } = props
  /** Null while nobody types: the field then shows what is chosen. */
  const [typed, setTyped] = useState<string | null>(null)
  const query = typed ?? ''
  const [isOpen, setIsOpen] = useState(false)
  const found = isOpen ? find(query) : []
  const shown = found.slice(0, MAX_SHOWN).map(describe)
  const items: PickerOption[] =
    emptyLabel !== undefined && query === '' ? [{ value: '', label: emptyLabel }, ...shown] : shown

  const combobox = useCombobox<PickerOption>({
    items,
    isOpen,
    inputId: id,
    selectedItem: value ? { value, label: valueLabel } : null,
    inputValue: typed ?? valueLabel,
    itemToKey: item => item?.value ?? '',
    itemToString: item => (item?.value ? item.label : ''),
    defaultHighlightedIndex: 0,
    onIsOpenChange: ({ isOpen }) => {
      setIsOpen(isOpen)
      if (!isOpen) setTyped(null)
    },
    onSelectedItemChange: ({ selectedItem }) => onChange(selectedItem?.value ?? ''),
    stateReducer: (state, { type, changes }) => {
      const { InputBlur, InputKeyDownEscape } = useCombobox.stateChangeTypes
      if (type !== InputBlur && type !== InputKeyDownEscape) return changes
      if (type === InputBlur && typed === '' && emptyLabel !== undefined) return { ...changes, selectedItem: null }
      // Tab takes the marked choice only after typing, or passing through the field would choose something.
      return type === InputBlur && query !== '' ? changes : { ...changes, selectedItem: state.selectedItem }
    },
  })
  const field = useRef<HTMLDivElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  useMenuOverEverything(menu, field, isOpen)

  return (
    <div className="picker" ref={field}>
      <input
        {...input}
        {...combobox.getInputProps({
          onChange: event => setTyped(event.currentTarget.value),
          onFocus: event => event.currentTarget.select(),
          // Typing replaces what is chosen, also in a field that has the focus already.
          onClick: event => typed === null && event.currentTarget.select(),
          onKeyDown: event => {
            // Closes the choices, not the dialog around them.
            if (event.key === 'Escape' && isOpen) event.stopPropagation()
          },
        })}
        // The combobox would name itself after a label that it doesn't have.
        aria-label={input['aria-label']}
        aria-labelledby={input['aria-labelledby']}
      />
      <div
        className="menu"
        popover="manual"
        // A list that scrolls would otherwise be a stop of the Tab key.
        tabIndex={-1}
        {...combobox.getMenuProps({ ref: menu, 'aria-label': input['aria-label'] })}
      >
        {items.map((item, index) => (
          <div key={item.value} {...combobox.getItemProps({ item, index })}>
            {item.label}
            {item.detail && <small>{item.detail}</small>}
          </div>
        ))}
        {isOpen && found.length === 0 && query !== '' && <p className="hint">{noResultText}</p>}
        {found.length > shown.length && <p className="hint">{moreText(found.length - shown.length)}</p>}
      </div>
    </div>
  )
}
