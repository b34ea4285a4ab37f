import { useState } from 'react'
import type { BackupRecord, RestoreResult } from '../../shared/api/backup'
import { api } from '../api'
import { type TextKey, useT } from '../i18n'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import type { Confirm } from '../kit/useConfirm'
import { useRequest } from '../kit/useRequest'
import { formatTimestamp } from '../utils/dates'
import { loadCurrencyOverride } from '../utils/money'
import { notifyIdleLockChanged } from '../windowEvents'
import { ExtraFolderSection } from './ExtraFolderSection'
import { FileLocationsSection } from './FileLocationsSection'
import { RecentBackups } from './RecentBackups'
import { ResetDataPanel, type ResetStep } from './ResetDataPanel'
import { SettingsBlock } from './SettingsBlock'
import { unlessDeclined } from './unlessDeclined'

const SHOWN_BACKUPS = 10

/** In the list, a button goes by the id of its backup. */
type PressedButton = 'create' | 'restoreFromFile' | BackupRecord['id']

export function BackupSection({ confirm }: Pick<Confirm, 'confirm'>) {
  const t = useT()
  const status = useRequest(api.backup.status, [], 'ayarlar.operation_error')
  const backups = useRequest(api.backup.list, [SHOWN_BACKUPS], 'ayarlar.operation_error')
  const action = useAction()
  const reset = useAction()
  const [resetStep, setResetStep] = useState<ResetStep | null>(null)
  const [pressed, setPressed] = useState<PressedButton>()
  const isBusy = action.isBusy || reset.isBusy
  const busyButton = action.isBusy ? pressed : undefined

  const reload = () => {
    status.reload()
    backups.reload()
  }
  const report = (answer: { success: boolean; message?: string }, doneText: TextKey, failureText: TextKey) => {
    reload()
    if (answer.success) return t(doneText)
    action.setError(answer.message || t(failureText))
  }

  // Below the buttons, only what was done last is reported.
  const begin = (button: PressedButton) => {
    setPressed(button)
    reset.clear()
  }
  const finishReset = () => {
    reload()
    action.clear()
  }

  const takeBackup = () =>
    action.run(async () => {
      begin('create')
      return report(await api.backup.create(), 'ayarlar.backup_success', 'ayarlar.backup_error')
    }, 'ayarlar.backup_error')
  const restore = (button: PressedButton, request: () => Promise<RestoreResult>) =>
    action.run(async () => {
      begin(button)
      const answer = await unlessDeclined(request(), 'errSystem.backup_restore_cancelled')
      if (!answer || answer.canceled) return
      if (answer.success) {
        // Both came back with the data.
        void loadCurrencyOverride()
        notifyIdleLockChanged()
      }
      return report(answer, 'ayarlar.restore_success', 'ayarlar.restore_error')
    }, 'ayarlar.restore_error')
  const confirmRestore = (backup: BackupRecord) =>
    confirm({
      title: t('ayarlar.restore_title'),
      message: t('ayarlar.restore_message', { date: formatTimestamp(backup.created_at) }),
      confirmText: t('ayarlar.restore_confirm'),
      onConfirm: () => void restore(backup.id, () => api.backup.restore(backup.id)),
    })

  return (
    <>
      <SettingsBlock title={t('ayarlar.section_backup')} description={t('ayarlar.backup_desc')}>
        <p>
          {t('ayarlar.last_backup')}:{' '}
          <b>{status.data ? formatTimestamp(status.data.lastBackupAt) || t('ayarlar.no_backup_yet') : '-'}</b>
        </p>
        <div className="bar">
          <button
            type="button"
            className="btn primary"
            disabled={isBusy}
            aria-busy={busyButton === 'create'}
            onClick={takeBackup}
          >
            {t('ayarlar.btn_backup')}
          </button>
          <button
            type="button"
            className="btn"
            disabled={isBusy}
            aria-busy={busyButton === 'restoreFromFile'}
            onClick={() => restore('restoreFromFile', api.backup.restoreFromFile)}
          >
            {t('ayarlar.btn_restore_file')}
          </button>
          <div className="push">
            <button type="button" className="btn danger" disabled={isBusy} onClick={() => setResetStep('warn')}>
              {t('ayarlar.btn_reset_data')}
            </button>
          </div>
        </div>
        <ResetDataPanel
          step={resetStep}
          onStep={setResetStep}
          onClose={() => setResetStep(null)}
          onDone={finishReset}
          action={reset}
          isDisabled={isBusy}
        />
      </SettingsBlock>
      {/* Outside the block: a restore is also started from the list far below. */}
      <MessageLine error={action.error || status.error || backups.error} message={action.message} />
      <ExtraFolderSection status={status.data} isDisabled={isBusy} onChanged={reload} />
      <RecentBackups
        backups={backups.data}
        isLoading={backups.isLoading}
        isDisabled={isBusy}
        isBeingRestored={backup => backup.id === busyButton}
        onRestore={confirmRestore}
      />
      <FileLocationsSection status={status.data} isDisabled={action.isBusy} />
    </>
  )
}
