import { expect } from 'vitest'
import type { TextParams } from '../../shared/translator'
import { getDatabase } from '../database/db'
import { type TextKey, t } from '../i18n'

/** `page` also holds a refused request to having written nothing. */
export async function expectRefusal(request: Promise<unknown>, key: TextKey, params?: TextParams): Promise<void> {
  await expect(request).rejects.toMatchObject({ message: t(key, params) })
}

/** Each row as the list of its values. */
export function rows(sql: string): unknown[][] {
  return getDatabase().prepare<[], unknown[]>(sql).raw().all()
}
