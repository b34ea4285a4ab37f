import { desktop } from '../../../../desktop'
import type { PhotoPick, PropertyPhoto } from '../../../../shared/api/emlak'
import { t } from '../../../i18n'
import { createToken, deleteToken, resolveToken } from '../../../ipc/importTokenStore'
import { addPhoto, lastSegment, MEDIA_TYPES } from './propertyPhotoService'

/** A pick waits for as long as its form is being filled in. */
const PHOTO_TOKEN_TTL_MS = 60 * 60_000
const tokensInUse = new Set<string>()

export async function selectPhotoFiles(): Promise<PhotoPick[]> {
  const paths = await desktop.dialogs.showOpenDialog({
    title: t('errSystem.photo_pick_title'),
    pick: 'files',
    filter: { name: t('errSystem.photo_filter_images'), extensions: [...MEDIA_TYPES.keys()] },
  })
  return picksFromPaths(paths ?? [])
}

export function picksFromPaths(paths: string[]): PhotoPick[] {
  return paths.map(file => ({ token: createToken(file, PHOTO_TOKEN_TTL_MS), name: lastSegment(file) }))
}

/** A token adds one photo, also when it is sent again during the copy. After a failure it may be tried again. */
export async function addPhotoFromToken(propertyId: number, token: string): Promise<PropertyPhoto> {
  const source = resolveToken(token)
  if (tokensInUse.has(token)) throw new Error(t('errSystem.import_token_invalid'))
  tokensInUse.add(token)
  try {
    const photo = await addPhoto(propertyId, source)
    deleteToken(token)
    return photo
  } finally {
    tokensInUse.delete(token)
  }
}
