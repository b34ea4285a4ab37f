import { useMemo } from 'react'
import { api } from '../api'
import { useT } from '../i18n'
import { recordOption, withStoredOption } from '../utils/labels'
import { SearchSelectField } from './fields'
import type { FieldBinding } from './useForm'
import { useRequest } from './useRequest'

interface TourFieldProps extends FieldBinding<string> {
  label: string
  /** What the record has now. It stays a choice even if the tour is no longer offered. */
  stored?: { tour_id: number | null; tour_name: string | null }
}

/** One of the tours, or none; the value is its id as text. */
export function TourField({ stored, ...field }: TourFieldProps) {
  const t = useT()
  const { data: tours, error, isLoading } = useRequest(api.turizm.tours.names, [], 'turizm.tur_list_load_error')
  const { tour_id: id, tour_name: name } = stored ?? {}
  const options = useMemo(() => {
    const offered = (tours ?? []).map(recordOption)
    return withStoredOption(offered, id ? recordOption({ id, name: name ?? `#${id}` }) : undefined)
  }, [tours, id, name])
  return <SearchSelectField {...field} {...{ options, isLoading }} emptyLabel={t('common.select')} hint={error} />
}
