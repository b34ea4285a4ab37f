import { useState } from 'react'
import type { PropertyRecord } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import type { ActionState } from '../../kit/useAction'
import { PhotoGallery } from './PhotoGallery'

/** In the detail a chosen photo is stored at once. */
export function DetailPhotos({ property, action }: { property: PropertyRecord; action: ActionState }) {
  const t = useT()
  const [photos, setPhotos] = useState(property.photos)

  // Each one shows as soon as it is stored, so that nobody adds it again when a later one is refused.
  const add = async () => {
    for (const { token } of await api.emlak.photos.selectFiles()) {
      await api.emlak.photos.add(property.id, token)
      setPhotos(await api.emlak.photos.list(property.id))
    }
  }

  return (
    <PhotoGallery
      photos={photos}
      onAdd={add}
      onDeleted={deleted => setPhotos(photos.filter(photo => photo !== deleted))}
      action={action}
      opensViewer
      asksBeforeDeleting
    >
      {photos.length === 0 && <p className="muted photo-none">{t('emlak.photo_empty')}</p>}
    </PhotoGallery>
  )
}
