import { useState } from 'react'
import { CLOSED_STATUSES, type PhotoPick, type Property } from '../../../shared/api/emlak'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { userErrorMessage } from '../../utils/userErrorMessage'

/**
 * What needs the saved property: its new photos, and the request that it fulfils. No failure of these undoes the save,
 * so the form is left all the same, once the user has read of it.
 */
export function useAfterSaving(linkRequestId: number | undefined) {
  const t = useT()
  const [picks, setPicks] = useState<PhotoPick[]>([])
  const [notice, setNotice] = useState<{ text: string; onRead: () => void } | null>(null)

  const finish = async (saved: Property) => {
    const failures: string[] = []
    const attempt = (request: Promise<unknown>, failureText: TextKey, prefix = '') =>
      request.catch(failure => failures.push(prefix + userErrorMessage(failure, t(failureText))))

    for (const { token, name } of picks) {
      await attempt(api.emlak.photos.add(saved.id, token), 'emlak.photo_add_error', `${name}: `)
    }
    setPicks([])
    if (linkRequestId && CLOSED_STATUSES.includes(saved.transaction_status)) {
      await attempt(api.emlak.requests.linkToProperty(linkRequestId, saved.id), 'common.save_error')
    }
    if (failures.length > 0) await new Promise<void>(onRead => setNotice({ text: failures.join('\n'), onRead }))
  }

  const dialog = notice && (
    <Dialog title={t('emlak.saved_in_part')} onClose={notice.onRead} staysOnOutsideClick>
      <p>{notice.text}</p>
      <div className="foot">
        <button type="button" className="btn primary" onClick={notice.onRead}>
          {t('common.close')}
        </button>
      </div>
    </Dialog>
  )
  return { picks, setPicks, finish, dialog }
}
