import { useMemo } from 'react'
import { api } from '../api'
import { useRequest } from '../kit/useRequest'
import type { Option } from '../utils/labels'

/** Every property by its title. Without an answer there are none to choose, and the cash book works on. */
export function usePropertyOptions(): { options: Option[]; isLoading: boolean } {
  const { data: properties, isLoading } = useRequest(api.emlak.properties.names, [], 'emlak.load_error')
  const options = useMemo(
    () => (properties ?? []).map(({ id, title }) => ({ value: String(id), label: title })),
    [properties],
  )
  return { options, isLoading }
}
