/*
 * Lets a form gather new photos without storing them. Chosen files go to the parent as picks
 * through onPicks and are listed by name, while stored photos sit in local state and lose an entry
 * once PhotoGallery reports its deletion. Adding and deleting share one action, whose error shows
 * above the thumbnails.
 */
import { useState } from 'react'
import type { PhotoPick, PropertyPhoto } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useUnsavedChanges } from '../../kit/useUnsavedChanges'
import { PhotoGallery } from './PhotoGallery'
import { RemoveButton } from './PropertyPhotoThumb'

interface FormPhotosProps {
  stored?: PropertyPhoto[]
  picks: PhotoPick[]
  /**
   * Gets the whole new list, not the change, so the parent must replace its picks with it.
   */
  onPicks: (picks: PhotoPick[]) => void
  isSaving: boolean
}

/** In the form a chosen photo waits for Save, while a stored one is deleted at once. */
export function FormPhotos({ stored = [], picks, onPicks, isSaving }: FormPhotosProps) {
  const t = useT()
  const action = useAction()
  // The prop counts on the first render alone. Later changes to `stored` do not reach this list.
  const [photos, setPhotos] = useState(stored)
  useUnsavedChanges(picks.length > 0)

  return (
    <fieldset className="photo-fields" disabled={isSaving}>
      <PhotoGallery
        photos={photos}
        onAdd={async () => onPicks([...picks, ...(await api.emlak.photos.selectFiles())])}
        onDeleted={deleted => setPhotos(photos.filter(photo => photo !== deleted))}
        action={action}
      >
        <MessageLine error={action.error} />
        {picks.length > 0 && (
          <>
            <p className="hint">{t('emlak.photo_pending_hint')}</p>
            <ul className="photo-picks">
              {picks.map(pick => (
                <li key={pick.token} className="chip">
                  <span title={pick.name}>{pick.name}</span>
                  <RemoveButton onClick={() => onPicks(picks.filter(other => other !== pick))} />
                </li>
              ))}
            </ul>
          </>
        )}
      </PhotoGallery>
    </fieldset>
  )
}
