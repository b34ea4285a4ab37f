import { MessageLine } from '../kit/MessageLine'

/** Stands in for a view that can't be shown; the way back stays open. */
export function OrderFailure({ error, backLabel, onBack }: { error: string; backLabel: string; onBack: () => void }) {
  return (
    <>
      <MessageLine error={error} />
      <div className="bar">
        <button type="button" className="btn" onClick={onBack}>
          {backLabel}
        </button>
      </div>
    </>
  )
}
