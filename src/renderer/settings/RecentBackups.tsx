/*
 * Shows the recent backups as a table and offers to restore those that can be restored. It keeps
 * no state: the rows, the loading flag and the restoring itself come from the parent. The columns
 * turn raw records into readable cells, with helpers for the file size and for messages stored as
 * text keys.
 */
import type { BackupRecord } from '../../shared/api/backup'
import { type TextKey, t, useT } from '../i18n'
import { type Column, DataTable } from '../kit/DataTable'
import { StatusBadge } from '../kit/StatusBadge'
import { formatTimestamp } from '../utils/dates'
import { SettingsBlock } from './SettingsBlock'

/**
 * Built once, outside the component, so the headers are keys and the cells call `t` when they are
 * drawn. A text translated here directly would stay in the language of the moment the module
 * loaded.
 */
const COLUMNS: Column<BackupRecord>[] = [
  { key: 'date', header: 'ayarlar.col_date', cell: backup => formatTimestamp(backup.created_at) },
  { key: 'type', header: 'ayarlar.col_backup_type', cell: backup => t(`ayarlar.backup_type_${backup.backup_type}`) },
  {
    key: 'status',
    header: 'ayarlar.col_backup_status',
    // Anything but "success" counts as an error, so an unknown status never looks like a good
    // backup.
    cell: ({ status }) =>
      status === 'success' ? (
        <StatusBadge tone="success">{t('ayarlar.status_success')}</StatusBadge>
      ) : (
        <StatusBadge tone="danger">{t('ayarlar.status_error')}</StatusBadge>
      ),
  },
  { key: 'size', header: 'ayarlar.col_size', kind: 'number', cell: backup => formatFileSize(backup.file_size) },
  { key: 'message', header: 'ayarlar.col_message', kind: 'grow', cell: backup => messageText(backup.message) },
]

interface RecentBackupsProps {
  backups: BackupRecord[] | undefined
  isLoading: boolean
  isDisabled: boolean
  isBeingRestored: (backup: BackupRecord) => boolean
  onRestore: (backup: BackupRecord) => void
}

export function RecentBackups({ backups, isLoading, isDisabled, isBeingRestored, onRestore }: RecentBackupsProps) {
  const t = useT()
  return (
    <SettingsBlock title={t('ayarlar.section_recent_backups')}>
      <DataTable
        columns={COLUMNS}
        rows={backups}
        isLoading={isLoading}
        actions={[
          {
            label: 'ayarlar.btn_restore',
            onClick: onRestore,
            // Hidden, not just disabled, for rows that can never be restored; `isDisabled` is for
            // a moment when the parent allows no action.
            isHidden: backup => !isRestorable(backup),
            isDisabled: () => isDisabled,
            isBusy: isBeingRestored,
          },
        ]}
        emptyText={t('ayarlar.no_backup_yet')}
        label={t('ayarlar.section_recent_backups')}
      />
    </SettingsBlock>
  )
}

/**
 * Success alone isn't enough: a row of type "restore" gets no button even when its status is
 * "success".
 */
function isRestorable({ status, backup_type }: BackupRecord): boolean {
  return status === 'success' && backup_type !== 'restore'
}

/** Stored as a text's key, so that it follows the language; rows of early releases hold the text itself. */
function messageText(message: string | null): string | null {
  // A null message fails the test and is returned as null; a text without the prefix is shown
  // unchanged.
  return message?.startsWith('errSystem.') ? t(message as TextKey) : message
}

/** "512.0 KB", "3.00 MB" */
function formatFileSize(bytes: number | null): string {
  // Null and 0 both give a dash.
  if (!bytes) return '-'
  const kilobytes = bytes / 1024
  // 524,288 bytes are 512 kilobytes and give "512.0 KB"; 1,048,576 bytes are exactly 1024, no
  // longer below the limit, and give "1.00 MB". There is no larger unit, so 2 GB reads "2048.00
  // MB".
  return kilobytes < 1024 ? `${kilobytes.toFixed(1)} KB` : `${(kilobytes / 1024).toFixed(2)} MB`
}
