import type { DocumentDetail } from '../../shared/api/trade'
import { useT } from '../i18n'
import { type LoadedRequest, useRequest } from '../kit/useRequest'
import type { OrderKind } from './kinds'

/** One document with its lines. One that doesn't exist counts as a failure, so that no view waits for it. */
export function useOrder({ name, requests }: OrderKind, id: number): LoadedRequest<DocumentDetail | null> {
  const t = useT()
  const order = useRequest(requests.get, [id], `${name}.detail_load_error`)
  return order.data === null ? { ...order, error: t(`${name}.detail_load_error`) } : order
}
