/*
 * Draws one photo of the list with its delete button and reads the file once the frame comes into
 * view. Entering the view puts a read into the shared queue, and leaving takes it back if it has
 * not begun. Shrunk pictures stay in a map shared by all thumbnails, so one that is mounted again
 * has its picture at once and needs no observer.
 */
import { useEffect, useRef, useState } from 'react'
import type { PropertyPhoto } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { enqueue } from './photoQueue'
import { shrunkPicture } from './pictures'

interface PropertyPhotoThumbProps {
  photo: PropertyPhoto
  onDelete: () => void
  /** Without it the picture is no button. */
  onOpen?: () => void
}

/** By file name, which no other photo ever gets; an id comes again after a restore. */
const thumbnails = new Map<string, string>()

export function PropertyPhotoThumb({ photo: { id, file_path: fileName }, onDelete, onOpen }: PropertyPhotoThumbProps) {
  const t = useT()
  const frame = useRef<HTMLLIElement>(null)
  /** Undefined until it is read, null where there is none. */
  const [picture, setPicture] = useState<string | null | undefined>(thumbnails.get(fileName))

  useEffect(() => {
    // Null counts as settled too, so a photo that failed is not tried again while it stays
    // mounted.
    if (picture !== undefined) return
    // Does nothing at first, since the observer and the cleanup may both call it before a read was
    // queued.
    let withdraw = () => {}
    const observer = new IntersectionObserver(changes => {
      withdraw()
      // One call can carry several changes of the same frame, and the last one holds now.
      if (!changes.at(-1)?.isIntersecting) return
      withdraw = enqueue('thumbnail', () => loadThumbnail(id, fileName).then(setPicture, () => setPicture(null)))
    })
    observer.observe(frame.current!)
    return () => {
      observer.disconnect()
      withdraw()
    }
  }, [id, fileName, picture])

  const image = picture && <img src={picture} alt={t('emlak.photo_alt')} />
  return (
    <li ref={frame} className="photo" aria-busy={picture === undefined}>
      {picture === null && <p className="hint">{t('emlak.photo_missing')}</p>}
      {image && onOpen ? (
        <button type="button" className="photo-open" title={t('emlak.photo_enlarge')} onClick={onOpen}>
          {image}
        </button>
      ) : (
        image
      )}
      <RemoveButton onClick={onDelete} />
    </li>
  )
}

export function RemoveButton({ onClick }: { onClick: () => void }) {
  const label = useT()('emlak.photo_delete_title')
  return (
    <button type="button" className="btn icon small" title={label} aria-label={label} onClick={onClick}>
      <span className="sign close">✕</span>
    </button>
  )
}

async function loadThumbnail(id: number, fileName: string): Promise<string> {
  // The map is asked again because the same file may have been loaded while this read waited. A
  // failure leaves before the picture is kept, so a later mount tries anew.
  const picture = thumbnails.get(fileName) ?? (await shrunkPicture(await api.emlak.photos.read(id)))
  thumbnails.set(fileName, picture)
  return picture
}
