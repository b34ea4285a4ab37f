import { type ReactNode, useState } from 'react'
import type { CariAccountFilters } from '../../shared/api/cari'
import type { ExportResult, ImportCommitResult, ImportFileChoice, ImportPreview } from '../../shared/api/files'
import type { CashImportOptions, CashListFilters } from '../../shared/api/kasa'
import { api } from '../api'
import { type TextKey, t } from '../i18n'
import { userErrorMessage } from '../utils/userErrorMessage'
import { describeImport, fileDuplicateCountOf } from './describeImport'
import type { ExcelMenuItem } from './ExcelMenu'
import { useConfirm } from './useConfirm'

/** The filters of each list that can be exported. */
interface ExportFilters {
  cari: CariAccountFilters
  kasa: CashListFilters
}
type ExcelScope = keyof ExportFilters

interface ExcelRequests<Filters> {
  template: () => Promise<ExportResult>
  export: (filters: Filters) => Promise<ExportResult>
  selectFile: () => Promise<ImportFileChoice>
  preview: (token: string) => Promise<ImportPreview>
  commit: (token: string, options?: CashImportOptions) => Promise<ImportCommitResult>
}

const REQUESTS: { [Scope in ExcelScope]: ExcelRequests<ExportFilters[Scope]> } = {
  cari: {
    template: () => api.cari.downloadTemplate(),
    export: filters => api.cari.exportList(filters),
    selectFile: () => api.cari.selectImportFile(),
    preview: token => api.cari.previewImport(token),
    commit: token => api.cari.commitImport(token),
  },
  kasa: {
    template: () => api.kasa.downloadTemplate(),
    export: filters => api.kasa.exportExcel(filters),
    selectFile: () => api.kasa.selectImportFile(),
    preview: token => api.kasa.previewImport(token),
    commit: (token, options) => api.kasa.commitImport(token, options),
  },
}

type TextState = readonly [text: string, setText: (text: string) => void]

interface ExcelOptions<Scope extends ExcelScope> {
  scope: Scope
  /** The screen loads its list again. */
  onImportSuccess?: () => void
  /** The screen's own lines: `errorState: [action.error, action.setError]`. */
  errorState?: TextState
  messageState?: TextState
}

interface ExcelOperations<Scope extends ExcelScope> {
  error: string
  setError: (error: string) => void
  message: string
  setMessage: (message: string) => void
  /** While an import is written. */
  loading: boolean
  /** Must stand somewhere in what the screen draws. */
  dialog: ReactNode
  handleDownloadTemplate: () => Promise<void>
  handleExport: (filters: ExportFilters[Scope]) => Promise<void>
  handleImport: () => Promise<void>
  /** All of it as the choices of an `ExcelMenu`, with the folder in which the files end up. */
  menuItems: (filters: ExportFilters[Scope]) => ExcelMenuItem[]
}

/** A list's Excel template, export and import, with the import's preview and question. */
export function useExcelOperations<Scope extends ExcelScope>(options: ExcelOptions<Scope>): ExcelOperations<Scope> {
  const { scope, onImportSuccess } = options
  const ownErrorState = useState('')
  const ownMessageState = useState('')
  const [error, setError] = options.errorState ?? ownErrorState
  const [message, setMessage] = options.messageState ?? ownMessageState
  const [loading, setLoading] = useState(false)
  const { confirm, dialog } = useConfirm()
  const requests = REQUESTS[scope]

  const attempt = async (action: () => Promise<unknown>, failureText: TextKey) => {
    setError('')
    setMessage('')
    try {
      await action()
    } catch (failure) {
      setError(userErrorMessage(failure, t(failureText)))
    }
  }

  const commit = (token: string, commitOptions?: CashImportOptions) =>
    attempt(async () => {
      setLoading(true)
      try {
        const { created, skipped, errorCount } = await requests.commit(token, commitOptions)
        setMessage(t('common.import_complete_cari', { created, skipped, errorCount }))
        onImportSuccess?.()
      } finally {
        setLoading(false)
      }
    }, 'common.import_error')

  const handleDownloadTemplate = () =>
    attempt(async () => {
      const { fileName } = await requests.template()
      setMessage(t('common.template_created', { fileName }))
    }, 'common.template_error')

  const handleExport = (filters: ExportFilters[Scope]) =>
    attempt(async () => {
      const { fileName } = await requests.export(filters)
      setMessage(t('common.excel_created', { fileName }))
    }, 'common.excel_error')

  const handleImport = () =>
    attempt(async () => {
      const choice = await requests.selectFile()
      if (!choice.success) return
      const preview = await requests.preview(choice.token)
      const summary = describeImport(preview)
      if (preview.validCount === 0) return setError(summary)

      const repeated = fileDuplicateCountOf(preview)
      confirm({
        title: t('common.import_confirm_title'),
        message: `${summary}\n\n${t('common.import_confirm_question')}`,
        confirmText: t('common.import_confirm_btn'),
        checkboxLabel: repeated > 0 ? t('common.import_file_dup_include', { count: repeated }) : undefined,
        onConfirm: includeFileRepeated => commit(choice.token, repeated > 0 ? { includeFileRepeated } : undefined),
      })
    }, 'common.import_error')

  const openFolder = () => attempt(api.rapor.openExportFolder, 'common.export_folder_error')

  return {
    error,
    setError,
    message,
    setMessage,
    loading,
    dialog,
    handleDownloadTemplate,
    handleExport,
    handleImport,
    menuItems: filters => [
      { key: 'template', label: t('common.excel_template'), onSelect: handleDownloadTemplate },
      { key: 'import', label: t('common.excel_import'), onSelect: handleImport },
      { key: 'export', label: t('common.excel_export'), onSelect: () => handleExport(filters) },
      { key: 'folder', label: t('common.open_export_folder'), onSelect: openFolder },
    ],
  }
}
