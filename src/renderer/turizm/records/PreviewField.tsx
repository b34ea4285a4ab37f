import { TextField } from '../../kit/fields'

/** What a form works out from its other fields. Tab passes it by. */
export function PreviewField({ label, value, isTotal }: { label: string; value: string | false; isTotal?: boolean }) {
  const className = isTotal ? 'money strong' : 'money'
  return (
    <TextField label={label} value={value || '-'} onChange={() => {}} className={className} readOnly tabIndex={-1} />
  )
}
