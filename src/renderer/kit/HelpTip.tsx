/** A small "?" that explains a field to whoever points at it or tabs to it. */
export function HelpTip({ text }: { text?: string }) {
  if (!text) return null
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must reach the explanation too
    <span className="help" role="img" aria-label={text} tabIndex={0}>
      ?
      <span className="tip" aria-hidden="true">
        {text}
      </span>
    </span>
  )
}
