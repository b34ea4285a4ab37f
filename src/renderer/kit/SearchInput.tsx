import { type KeyboardEvent, useEffect, useRef } from 'react'
import { type InputProps, TextInput } from './inputs'

/**
 * The search over a page's main list. Typing can start as soon as the page opens, and arrow down leads from here to the
 * buttons of the first row.
 */
export function SearchInput(props: InputProps) {
  const input = useRef<HTMLInputElement>(null)
  useEffect(() => input.current?.focus(), [])
  return <TextInput ref={input} type="search" aria-label={props.placeholder} {...props} onKeyDown={goToFirstRow} />
}

function goToFirstRow(event: KeyboardEvent<HTMLInputElement>): void {
  if (event.key !== 'ArrowDown') return
  event.preventDefault()
  event.currentTarget.closest('main')?.querySelector<HTMLElement>('tbody .acts button:not(:disabled)')?.focus()
}
