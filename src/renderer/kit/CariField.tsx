import { useMemo } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { recordOption, withStoredOption } from '../utils/labels'
import { SearchSelectField } from './fields'
import type { FieldBinding } from './useForm'
import { useRequest } from './useRequest'

interface CariFieldProps extends FieldBinding<string> {
  label: string
  /** The choice that means none; "Select" when absent. */
  emptyLabel?: string
  /** What the record has now. It stays a choice even if the account is no longer active. */
  stored?: { id: number | null; name: string | null }
  hint?: string
  title?: string
}

/** One of the active customers and suppliers; the value is the id as text. */
export function CariField({ stored, emptyLabel, ...field }: CariFieldProps) {
  const t = useT()
  const accounts = useRequest(api.cari.list, [{ is_active: true }], 'cari.load_error').data
  const { id, name } = stored ?? {}
  const options = useMemo(() => {
    const active = (accounts ?? []).map(recordOption)
    return withStoredOption(active, id ? recordOption({ id, name: name ?? '' }) : undefined)
  }, [accounts, id, name])
  return <SearchSelectField {...field} options={options} emptyLabel={emptyLabel ?? t('common.select')} />
}
