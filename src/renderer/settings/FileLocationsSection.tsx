/*
 * Lists the paths of the data file, backups, app data and log, with buttons that open the folders,
 * show the log or copy its recent part. The paths come from two sources: the parent's backup
 * status and a request of this section's own for the log. The buttons share one action state, so
 * they also share the error line, while a successful copy shows in its button's label.
 */
import { useEffect, useState } from 'react'
import type { BackupStatus } from '../../shared/api/backup'
import { api } from '../api'
import { useT } from '../i18n'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { SettingsBlock } from './SettingsBlock'
import { ValueRows } from './ValueRows'

/**
 * The time "copied" stays on the button: 2,500 ms, or two and a half seconds.
 */
const COPIED_SHOWN_MS = 2_500

interface FileLocationsSectionProps {
  status: BackupStatus | undefined
  isDisabled: boolean
}

/** Where everything lies on the disk, and the log for whoever is asked to help. */
export function FileLocationsSection({ status, isDisabled }: FileLocationsSectionProps) {
  const t = useT()
  const log = useRequest(api.app.getLogPath, [], 'ayarlar.operation_error')
  const { run, error, setError } = useAction()
  const [isCopied, setIsCopied] = useState(false)

  // The cleanup stops the timer when the section goes away or the flag changes. Copying again
  // while the flag is already true changes no state and doesn't restart the timer: copies at 0 and
  // 2,000 ms still end the label at about 2,500 ms.
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setIsCopied(false), COPIED_SHOWN_MS)
    return () => clearTimeout(timer)
  }, [isCopied])

  // Serves both folder buttons. A folder that can't be opened is reported through `success:
  // false`, which `run` would not notice by itself, so the answer is turned into an error here.
  const open = (request: () => Promise<{ success: boolean; message?: string }>) =>
    run(async () => {
      const answer = await request()
      if (!answer.success) setError(answer.message || t('ayarlar.operation_error'))
    }, 'ayarlar.operation_error')
  const showLog = () => run(api.app.showLogFile, 'ayarlar.operation_error')
  const copyLog = () => run(async () => setIsCopied((await api.app.copyRecentLog()).success), 'ayarlar.operation_error')

  return (
    <SettingsBlock title={t('ayarlar.section_file_paths')} description={t('ayarlar.file_paths_desc')}>
      <ValueRows
        rows={[
          [t('ayarlar.label_data_file'), status?.dbPath],
          [t('ayarlar.label_backup_folder'), status?.backupFolderPath],
          [t('ayarlar.label_app_data'), status?.appDataFolderPath],
          [t('ayarlar.label_log_file'), log.data?.path],
        ]}
      />
      <div className="bar">
        <button type="button" className="btn" disabled={isDisabled} onClick={() => open(api.backup.openFolder)}>
          {t('ayarlar.btn_open_backup_folder')}
        </button>
        <button type="button" className="btn" disabled={isDisabled} onClick={() => open(api.backup.openDataFolder)}>
          {t('ayarlar.btn_open_data_folder')}
        </button>
        <button type="button" className="btn" disabled={isDisabled} onClick={showLog}>
          {t('ayarlar.btn_open_log_folder')}
        </button>
        <button type="button" className="btn" disabled={isDisabled} onClick={copyLog}>
          {t(isCopied ? 'ayarlar.log_copied' : 'ayarlar.btn_copy_log')}
        </button>
      </div>
      <MessageLine error={error} />
    </SettingsBlock>
  )
}
