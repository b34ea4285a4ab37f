/*
 * Shows one photo in a dialog and moves through the list by button or arrow key. The index belongs
 * to the parent: a step calls onIndex, and the new index comes back as a prop. WholePhoto is keyed
 * by the photo's id, so a move mounts a fresh one that starts with the loading sign, while the old
 * one cleans up its read.
 */
import { useEffect, useState } from 'react'
import type { PropertyPhoto } from '../../../shared/api/emlak'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { Loading } from '../../kit/Loading'
import { useLatest } from '../../kit/useLatest'
import { enqueue } from './photoQueue'
import { wholePicture } from './pictures'

interface PhotoLightboxProps {
  photos: PropertyPhoto[]
  index: number
  onIndex: (index: number) => void
  onClose: () => void
}

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }

/** One photo over the whole window. After the last one comes the first. */
export function PhotoLightbox({ photos, index, onIndex, onClose }: PhotoLightboxProps) {
  const t = useT()
  // Adding the length keeps a step back from going below zero: with 3 photos, (0 - 1 + 3) % 3 is
  // 2, and (2 + 1 + 3) % 3 is 0. The key listener reads it through `current`, so it need not be
  // attached anew for each index.
  const move = useLatest((step: number) => onIndex((index + step + photos.length) % photos.length))
  // The index must lie within a list that is not empty. PhotoGallery sees to both.
  const photoId = photos[index]!.id

  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const step = STEPS[event.key]
      if (step) move.current(step)
    }
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [move])

  const button = (place: string, label: TextKey, sign: string, onClick: () => void) => (
    <button type="button" className={`btn icon ${place}`} title={t(label)} aria-label={t(label)} onClick={onClick}>
      {sign}
    </button>
  )
  return (
    <Dialog label={t('emlak.photo_alt')} onClose={onClose}>
      <div className="photo-viewer">
        {button('photo-close', 'emlak.photo_close', '✕', onClose)}
        <WholePhoto key={photoId} id={photoId} />
        {photos.length > 1 && (
          <>
            {button('photo-previous', 'emlak.photo_prev', '‹', () => move.current(-1))}
            {button('photo-next', 'emlak.photo_next', '›', () => move.current(1))}
            <p className="photo-counter" role="status">
              {t('emlak.photo_counter', { current: index + 1, total: photos.length })}
            </p>
          </>
        )}
      </div>
    </Dialog>
  )
}

function WholePhoto({ id }: { id: number }) {
  const t = useT()
  // Undefined while the read waits or runs, null after a failure.
  const [address, setAddress] = useState<string | null>()

  useEffect(() => {
    let loading: Promise<string | null> | undefined
    const withdraw = enqueue('viewer', () => {
      // A failure becomes null here, because the queue takes no work that fails.
      loading = api.emlak.photos
        .read(id)
        .then(wholePicture)
        .catch(() => null)
      return loading.then(setAddress)
    })
    // A read still waiting is taken back and leaves `loading` undefined. One that has begun runs
    // on, and its address is revoked once it is there, or the file would stay in memory.
    return () => {
      withdraw()
      void loading?.then(loaded => loaded && URL.revokeObjectURL(loaded))
    }
  }, [id])

  if (address === undefined) return <Loading />
  return address ? <img src={address} alt={t('emlak.photo_alt')} decoding="async" /> : <p>{t('emlak.photo_missing')}</p>
}
