import { type TextKey, t } from '../i18n'
import { type LoadedRequest, useRequest } from './useRequest'

/** One record by its id; without an id nothing is asked. One that is gone is a failure, so that no view waits for it. */
export function useRecord<Stored>(
  read: (id: number) => Promise<Stored | null>,
  id: number | null | undefined,
  failureText: TextKey,
  missingText = failureText,
): LoadedRequest<Stored> {
  const readOrFail = async (id: number) => {
    const record = await read(id)
    if (!record) throw new Error(t(missingText))
    return record
  }
  return useRequest(readOrFail, id ? [id] : null, failureText)
}
