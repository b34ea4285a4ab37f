import { MAX_COST_NAME_LENGTH } from '../../../shared/costRules'
import { useT } from '../../i18n'
import { TextField } from '../../kit/fields'
import type { FieldBinding } from '../../kit/useForm'

export function NameField(field: FieldBinding<string>) {
  const t = useT()
  return <TextField {...field} label={t('restoran.maliyet_field_name')} maxLength={MAX_COST_NAME_LENGTH} required />
}
