/*
 * Shows the thumbnails with an add button and leaves the list itself to the parent: onAdd does the
 * adding, and onDeleted reports a photo once the API has removed it. Both run through the one
 * action handed in, so they share its busy state and its error. A deletion may first pass through
 * a question, and a thumbnail may open the lightbox, as the parent chooses.
 */
import { type ReactNode, useRef, useState } from 'react'
import type { PropertyPhoto } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import type { ActionState } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { PhotoLightbox } from './PhotoLightbox'
import { PropertyPhotoThumb } from './PropertyPhotoThumb'
import './photos.css'

interface PhotoGalleryProps {
  photos: PropertyPhoto[]
  onAdd: () => Promise<void>
  onDeleted: (photo: PropertyPhoto) => void
  /** Adding and deleting report in its lines. */
  action: ActionState
  opensViewer?: boolean
  asksBeforeDeleting?: boolean
  /** Stands above the thumbnails. */
  children?: ReactNode
}

export function PhotoGallery(props: PhotoGalleryProps) {
  const { photos, onAdd, onDeleted, action, opensViewer, asksBeforeDeleting, children } = props
  const t = useT()
  const { confirm, dialog } = useConfirm()
  // The place of the opened photo, null while the viewer is closed. It can outlive the list it was
  // taken from, so the render caps it: with index 2 and a list cut from 3 photos to 2, the viewer
  // gets index 1.
  const [viewed, setViewed] = useState<number | null>(null)
  const addButton = useRef<HTMLButtonElement>(null)

  const remove = (photo: PropertyPhoto) =>
    action.run(async () => {
      // Has to come first: when it fails, the steps after it are skipped and the photo stays in
      // the parent's list.
      await api.emlak.photos.delete(photo.id)
      onDeleted(photo)
      // The focus would go with the thumbnail.
      addButton.current?.focus()
    }, 'emlak.photo_delete_error')

  const askAndRemove = (photo: PropertyPhoto) =>
    confirm({
      title: t('emlak.photo_delete_title'),
      message: t('emlak.photo_delete_message'),
      confirmText: t('common.delete'),
      onConfirm: () => remove(photo),
    })

  return (
    <Block
      title={t('emlak.section_photos')}
      aside={
        <button
          ref={addButton}
          type="button"
          className="btn small"
          aria-busy={action.isBusy}
          onClick={() => action.run(onAdd, 'emlak.photo_add_error')}
        >
          {t('emlak.photo_add_btn')}
        </button>
      }
    >
      {children}
      {photos.length > 0 && (
        <ul className="photos">
          {photos.map((photo, index) => (
            <PropertyPhotoThumb
              key={photo.id}
              photo={photo}
              onDelete={() => (asksBeforeDeleting ? askAndRemove(photo) : remove(photo))}
              onOpen={opensViewer ? () => setViewed(index) : undefined}
            />
          ))}
        </ul>
      )}
      {viewed !== null && photos.length > 0 && (
        <PhotoLightbox
          photos={photos}
          index={Math.min(viewed, photos.length - 1)}
          onIndex={setViewed}
          onClose={() => setViewed(null)}
        />
      )}
      {dialog}
    </Block>
  )
}
