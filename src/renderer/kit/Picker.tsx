import { useCombobox } from 'downshift'
import { type ComponentPropsWithRef, type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { foldText } from '../../shared/textFold'
import { useT } from '../i18n'
import { useMenuOverEverything } from './useMenuOverEverything'
import { useSubmitGuard } from './useSubmitGuard'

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
  /** What matches a typed text, the best first; everything for an empty one. */
  find: (query: string) => readonly Item[]
  describe: (item: Item) => PickerOption
  /** The choice that means none. Without it the field can only change, not be emptied. */
  emptyLabel?: string
  /** The choices are still on their way, so a text without a match may yet have one. */
  isLoading?: boolean
  moreText: (count: number) => string
}

/** More would be slow to draw and useless to read. */
const MAX_SHOWN = 50

/**
 * A text field that offers choices while the user types. Text that chose nothing stays in it and keeps the form around
 * it from being sent. The screens use `SearchSelect` and `ProductSearchSelect`.
 */
export function Picker<Item>(props: PickerProps<Item>) {
  const { value, valueLabel, onChange, find, describe, emptyLabel, isLoading, moreText, id, ref, ...input } = props
  const t = useT()
  const { typed, isRefused, setTyping } = useTyping(value, input.disabled)
  const query = typed?.trim() ?? ''
  const [isOpen, setIsOpen] = useState(false)
  const found = isOpen ? find(query) : []
  const shown = found.slice(0, MAX_SHOWN).map(describe)
  const items: PickerOption[] =
    emptyLabel !== undefined && query === '' ? [{ value: '', label: emptyLabel }, ...shown] : shown

  const field = useRef<HTMLDivElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  useMenuOverEverything(menu, field, isOpen)
  // What is found is read from its beginning. After this the combobox scrolls to the choice that it marks.
  useLayoutEffect(() => {
    menu.current!.scrollTop = 0
  }, [query, isOpen])

  // Also after a choice, the next text or scan takes its place.
  const isTyping = typed !== null
  useLayoutEffect(() => {
    const input = field.current!.querySelector('input')!
    if (!isTyping && input === document.activeElement) input.select()
  }, [isTyping, valueLabel])

  // The combobox marks and announces; what is chosen, and when the choices show, is decided here.
  const combobox = useCombobox<PickerOption>({
    items,
    isOpen,
    inputId: id,
    selectedItem: null,
    inputValue: typed ?? valueLabel,
    itemToString: item => item?.label ?? '',
    stateReducer: (_, { type, changes }) =>
      type === useCombobox.stateChangeTypes.InputChange ? { ...changes, highlightedIndex: 0 } : changes,
  })
  const marked = isOpen ? items[combobox.highlightedIndex] : undefined

  const choose = (chosen: string) => {
    setTyping(null)
    setIsOpen(false)
    if (chosen !== value) onChange(chosen)
  }
  /** Takes the one choice that the typed text can mean; false when there is none. */
  const settle = (): boolean => {
    if (typed === null) return true
    const emptied = emptyLabel === undefined ? value : ''
    const meant = query === '' ? emptied : onlyMatch(find(query).map(describe), query, value)
    if (meant !== undefined) choose(meant)
    return meant !== undefined
  }

  const onKeyDown = (event: KeyboardEvent) => {
    const { key } = event
    if (key === 'Enter' || key === 'Escape') Object.assign(event.nativeEvent, { preventDownshiftDefault: true })
    if (key === 'ArrowDown' || key === 'ArrowUp') setIsOpen(true)
    else if (key === 'Escape' && (isOpen || typed !== null)) {
      // Takes the typing back, and leaves the dialog around the field open.
      event.preventDefault()
      choose(value)
    } else if (key === 'Enter' && isOpen) {
      event.preventDefault()
      if (marked) choose(marked.value)
      else if (settle()) setIsOpen(false)
    } else if (key === 'Tab' && marked && query !== '') {
      // Only after typing, or passing through the field would choose something.
      choose(marked.value)
    }
  }

  useSubmitGuard(field, () => {
    if (settle()) return true
    setTyping({ typed: typed!, isRefused: true })
    setIsOpen(false)
    return false
  })

  const errorId = useId()
  return (
    <>
      <div className="picker" ref={field}>
        <input
          {...input}
          {...combobox.getInputProps({
            ref,
            onChange: event => {
              setTyping({ typed: event.currentTarget.value, isRefused: false })
              setIsOpen(true)
            },
            onFocus: event => event.currentTarget.select(),
            onMouseDown: event => {
              // In what is selected already, the browser would place the cursor after the click.
              if (typed === null) event.currentTarget.setSelectionRange(0, 0)
            },
            onClick: event => {
              // Typing replaces what is chosen, also in a field that has the focus already.
              if (typed === null) event.currentTarget.select()
              setIsOpen(!isOpen)
            },
            onKeyDown,
            onBlur: event => {
              setIsOpen(false)
              // A look into another window leaves the text as it is.
              if (document.activeElement !== event.currentTarget) settle()
            },
          })}
          // The combobox would name itself after a label that it doesn't have.
          aria-label={input['aria-label']}
          aria-labelledby={input['aria-labelledby']}
          aria-invalid={(typed !== null && !isOpen) || input['aria-invalid']}
          aria-describedby={isRefused ? errorId : input['aria-describedby']}
        />
        <div
          className="menu"
          popover="manual"
          // A list that scrolls would otherwise be a stop of the Tab key.
          tabIndex={-1}
          {...combobox.getMenuProps({
            ref: menu,
            'aria-label': input['aria-label'],
            // A press on the scroll bar is no leaving of the field.
            onMouseDown: event => event.preventDefault(),
          })}
        >
          {isOpen &&
            items.map((item, index) => (
              <div key={item.value} {...combobox.getItemProps({ item, index, onClick: () => choose(item.value) })}>
                {item.label}
                {item.detail && <small>{item.detail}</small>}
              </div>
            ))}
          {isOpen && found.length === 0 && query !== '' && (
            <p className="hint">{t(isLoading ? 'common.loading' : 'components.pss_no_result')}</p>
          )}
          {found.length > shown.length && <p className="hint">{moreText(found.length - shown.length)}</p>}
        </div>
      </div>
      {isRefused && (
        <p className="error unread" id={errorId} role="alert">
          {t('components.picker_unchosen')}
        </p>
      )}
    </>
  )
}

/** `typed` is null while nobody types. A value that comes from outside ends the typing, and so does a lock. */
function useTyping(value: string, isDisabled = false) {
  const [typing, setTyping] = useState<{ typed: string; isRefused: boolean } | null>(null)
  const [knownValue, setKnownValue] = useState(value)
  if (knownValue !== value || (isDisabled && typing)) {
    setKnownValue(value)
    setTyping(null)
  }
  return { typed: typing?.typed ?? null, isRefused: typing?.isRefused ?? false, setTyping }
}

/** Of namesakes none is guessed, unless it is chosen already. */
function onlyMatch(matches: readonly PickerOption[], query: string, chosen: string): string | undefined {
  const folded = foldText(query)
  const exact = matches.filter(({ label }) => foldText(label.trim()) === folded)
  if (exact.some(({ value }) => value === chosen)) return chosen
  const candidates = exact.length > 0 ? exact : matches
  return candidates.length === 1 ? candidates[0]!.value : undefined
}
