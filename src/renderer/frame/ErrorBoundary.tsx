import { Component, type ErrorInfo, type ReactNode } from 'react'
import { logger } from '../api'
import { t } from '../i18n'

/** Whatever fails while drawing ends here instead of in an empty window. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { error: Error | null }> {
  override state: { error: Error | null } = { error: null }

  static getDerivedStateFromError(error: unknown) {
    return { error: error instanceof Error ? error : new Error(String(error)) }
  }

  override componentDidCatch({ message, stack }: Error, { componentStack }: ErrorInfo) {
    logger.error({ message, stack, source: 'ErrorBoundary', componentStack }).catch(() => {})
  }

  override render() {
    const { error } = this.state
    if (!error) return this.props.children
    return (
      <div className="crash" role="alert">
        <span className="sign warn">⚠</span>
        <h1>{t('components.error_title')}</h1>
        <p className="muted">{error.message}</p>
        <button type="button" className="btn primary" onClick={() => location.reload()}>
          {t('components.error_reload')}
        </button>
      </div>
    )
  }
}
