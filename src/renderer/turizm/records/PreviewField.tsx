import { TextField } from '../../kit/fields'

/** What a form works out from its other fields. Tab passes it by. */
export function PreviewField({ label, value }: { label: string; value: string | false }) {
  return <TextField label={label} value={value || '-'} onChange={() => {}} className="money" readOnly tabIndex={-1} />
}
