import { MessageLine } from './MessageLine'
import { ResumeButton } from './ResumeButton'

/** Stands in for a view that can't be shown; the way back stays open. */
export function ViewFailure({ error, backLabel, onBack }: { error: string; backLabel: string; onBack: () => void }) {
  return (
    <>
      <MessageLine error={error} />
      <div className="bar">
        <ResumeButton label={backLabel} onClick={onBack} />
      </div>
    </>
  )
}
