import './slipText.css'

/** The lines of a slip as they will be printed. */
export function SlipText({ text, label }: { text: string; label: string }) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a long slip
    <figure className="box slip-text" aria-label={label} tabIndex={0}>
      <pre>{text}</pre>
    </figure>
  )
}
