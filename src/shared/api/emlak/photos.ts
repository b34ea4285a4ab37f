import { type Done, request } from '../contract'
import { isNonEmptyString, isPositiveInt } from '../rules'
import type { PropertyPhoto } from './properties'

/** A chosen file. Its path stays in the core. */
export interface PhotoPick {
  token: string
  name: string
}

export const photos = {
  /** None when the choice was cancelled. */
  selectFiles: request<() => PhotoPick[]>('emlak:photos:selectFiles'),
  list: request<(propertyId: number) => PropertyPhoto[]>('emlak:photos:list', isPositiveInt),
  add: request<(propertyId: number, token: string) => PropertyPhoto>(
    'emlak:photos:add',
    isPositiveInt,
    isNonEmptyString,
  ),
  delete: request<(id: number) => Done>('emlak:photos:delete', isPositiveInt),
  /** The file as it was chosen; whether it is a picture only the page finds out. */
  read: request<(id: number) => Blob>('emlak:photos:read', isPositiveInt),
}
