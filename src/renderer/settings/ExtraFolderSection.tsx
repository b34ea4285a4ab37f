/*
 * Shows the extra backup folder and how the last copy into it went, and lets the user choose or
 * clear that folder. The status belongs to the parent: after a change this section calls
 * `onChanged` and waits for new props instead of keeping a copy. Two message lines stand apart,
 * one for the stored result of the last copy and one for the action just taken.
 */
import type { BackupStatus } from '../../shared/api/backup'
import { api } from '../api'
import { useT } from '../i18n'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { formatTimestamp } from '../utils/dates'
import { SettingsBlock } from './SettingsBlock'

interface ExtraFolderSectionProps {
  status: BackupStatus | undefined
  isDisabled: boolean
  onChanged: () => void
}

/** A second place for every backup, so that one broken disk doesn't take the data and its copies. */
export function ExtraFolderSection({ status, isDisabled, onChanged }: ExtraFolderSectionProps) {
  const t = useT()
  const { run, isBusy, error, message, setError } = useAction()
  const lastCopy = status?.extraLastCopy

  const choose = () =>
    run(async () => {
      const answer = await api.backup.chooseExtraFolder()
      // Closing the folder dialog is not a failure: nothing has changed, so it ends with neither a
      // message nor a reload.
      if (!answer.success && answer.canceled) return
      // Stands before the check of `success`, so the parent also loads again after an answer that
      // reports a failure.
      onChanged()
      if (answer.success) return t('ayarlar.extra_backup_saved')
      // A refusal comes as an ordinary answer, not as a rejection, so `run` has nothing to catch
      // and the error is set by hand. An empty message falls back to the general text.
      setError(answer.message || t('ayarlar.backup_error'))
    }, 'ayarlar.backup_error')
  const clear = () =>
    run(async () => {
      await api.backup.clearExtraFolder()
      onChanged()
      return t('ayarlar.extra_backup_cleared')
    }, 'ayarlar.backup_error')

  return (
    <SettingsBlock title={t('ayarlar.extra_backup_title')} description={t('ayarlar.extra_backup_desc')}>
      <p className={status?.extraBackupDir ? undefined : 'muted'}>
        {status ? (status.extraBackupDir ?? t('ayarlar.extra_backup_none')) : '-'}
      </p>
      {lastCopy && (
        <p>
          {t('ayarlar.extra_backup_last_copy')}: {formatTimestamp(lastCopy.at)}
        </p>
      )}
      <MessageLine error={lastCopy && !lastCopy.ok ? t('ayarlar.extra_backup_last_copy_failed') : undefined} />
      <div className="bar">
        <button type="button" className="btn" disabled={isDisabled || isBusy} onClick={choose}>
          {t('ayarlar.btn_extra_backup_choose')}
        </button>
        {status?.extraBackupDir && (
          <button type="button" className="btn" disabled={isDisabled || isBusy} onClick={clear}>
            {t('ayarlar.btn_extra_backup_clear')}
          </button>
        )}
      </div>
      <MessageLine error={error} message={message} />
    </SettingsBlock>
  )
}
