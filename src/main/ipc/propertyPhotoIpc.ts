/*
 * Attaches the requests about property photos: one module selects the files and adds them by
 * token, another lists, deletes and reads them.
 */
import { api } from '../../shared/api'
import { addPhotoFromToken, selectPhotoFiles } from '../services/emlak/photos/photoTokens'
import { deletePhoto, listPhotos, readPhoto } from '../services/emlak/photos/propertyPhotoService'
import { handleArea } from './ipcHelper'

export function registerPropertyPhotoIpc(): void {
  handleArea(api.emlak.photos, {
    selectFiles: selectPhotoFiles,
    list: listPhotos,
    add: addPhotoFromToken,
    delete: deletePhoto,
    read: readPhoto,
  })
}
