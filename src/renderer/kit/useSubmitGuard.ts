import { type RefObject, useEffect } from 'react'
import { flushSync } from 'react-dom'
import { useLatest } from './useLatest'

/** Asked before the form's own handler, so that no form can forget it, and so that the handler sees a last choice. */
export function useSubmitGuard(field: RefObject<HTMLElement | null>, maySubmit: () => boolean): void {
  const latest = useLatest(maySubmit)
  useEffect(() => {
    const element = field.current!
    const input = element instanceof HTMLInputElement ? element : element.querySelector('input')!
    const { form } = input
    const onSubmit = (event: Event) => {
      if (flushSync(() => latest.current())) return
      // The first field that refuses keeps the focus.
      if (!event.defaultPrevented) input.focus()
      event.preventDefault()
      event.stopPropagation()
    }
    form?.addEventListener('submit', onSubmit)
    return () => form?.removeEventListener('submit', onSubmit)
  }, [field, latest])
}
