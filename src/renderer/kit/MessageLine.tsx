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
      {error && (
        <p className="msg error" role="alert">
          {error}
        </p>
      )}
      {message && (
        <p className="msg success" role="status">
          {message}
        </p>
      )}
      {warning && <p className="msg warning">{warning}</p>}
      {info && <p className="msg info">{info}</p>}
    </>
  )
}
