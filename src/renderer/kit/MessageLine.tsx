import { useLayoutEffect, useRef } from 'react'

interface MessageLineProps {
  error?: string
  /** Good news; shown in green. */
  message?: string
  warning?: string
  info?: string
}

/** The lines in which a screen says what happened. Empty texts draw nothing; line breaks are kept. */
export function MessageLine({ error, message, warning, info }: MessageLineProps) {
  return (
    <>
      {error && <Answer tone="error" text={error} />}
      {message && <Answer tone="success" text={message} />}
      {warning && <p className="msg warning">{warning}</p>}
      {info && <p className="msg info">{info}</p>}
    </>
  )
}

/** Answers that are held at the window's edge cover each other; an old success must not hide a new failure. */
let answerCount = 0

/** Beside rows the styles hold an answer at the window's lower edge; anywhere else it is scrolled to. */
function Answer({ tone, text }: { tone: 'error' | 'success'; text: string }) {
  const line = useRef<HTMLParagraphElement>(null)
  useLayoutEffect(() => {
    line.current!.style.setProperty('--turn', String(++answerCount))
    if (!isInSight(line.current!)) line.current!.scrollIntoView?.({ block: 'nearest' })
  }, [text])
  return (
    <p ref={line} className={`msg ${tone}`} role={tone === 'error' ? 'alert' : 'status'}>
      {text}
    </p>
  )
}

/** Neither beyond the window's edge nor cut off or covered by something in it. */
function isInSight(element: HTMLElement): boolean {
  const { left, width, top, bottom } = element.getBoundingClientRect()
  return [top + 1, bottom - 1].every(y => document.elementFromPoint?.(left + width / 2, y) === element)
}
