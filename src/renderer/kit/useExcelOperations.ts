import { type ReactNode, useState } from 'react'
import type { ExportResult, ImportCommitResult, ImportFileChoice, ImportPreview } from '../../shared/api/files'
import type { CashImportOptions } from '../../shared/api/kasa'
import { api } from '../api'
import { type TextKey, t } from '../i18n'
import { userErrorMessage } from '../utils/userErrorMessage'
import { goToUnreadDate } from './CalendarInput'
import { describeImport, fileDuplicateCountOf } from './describeImport'
import type { ExcelMenuItem } from './ExcelMenu'
import { EXCEL_TEXTS, type ExcelTexts } from './excelTexts'
import type { ActionState } from './useAction'
import { useConfirm } from './useConfirm'

type WorkbookRequest = () => Promise<ExportResult>

/** Named as in the table of requests, so that an area's requests can be handed over whole. */
interface ImportRequests {
  selectImportFile: () => Promise<ImportFileChoice>
  previewImport: (token: string) => Promise<ImportPreview>
  commitImport: (token: string, options?: CashImportOptions) => Promise<ImportCommitResult>
}

interface ExcelOperations {
  /** While a workbook is read or written. */
  loading: boolean
  /** Must stand somewhere in what the screen draws, if it imports. */
  dialog: ReactNode
  handleDownloadTemplate: (request: WorkbookRequest) => Promise<void>
  handleExport: (request: WorkbookRequest) => Promise<void>
  templateItem: (request: WorkbookRequest) => ExcelMenuItem
  exportItem: (request: WorkbookRequest) => ExcelMenuItem
  importItem: (requests: ImportRequests, onImportSuccess: () => void) => ExcelMenuItem
  folderItem: ExcelMenuItem
}

/**
 * What a list does with workbooks, as items for its `ExcelMenu`. They report in the screen's own lines, but run beside
 * its other actions: a long export holds no row's button back.
 */
export function useExcelOperations(
  { setError, setMessage }: Pick<ActionState, 'setError' | 'setMessage'>,
  ownTexts: Partial<ExcelTexts> = {},
): ExcelOperations {
  const texts = { ...EXCEL_TEXTS, ...ownTexts }
  const [runningCount, setRunningCount] = useState(0)
  const { confirm, dialog } = useConfirm()

  const attempt = async (failureText: TextKey, action: () => Promise<unknown>) => {
    setError('')
    setMessage('')
    try {
      await action()
    } catch (failure) {
      setError(userErrorMessage(failure, t(failureText)))
    }
  }
  const whileBusy = <Answer>(request: Promise<Answer>) => {
    setRunningCount(count => count + 1)
    return request.finally(() => setRunningCount(count => count - 1))
  }

  const write = (doneText: TextKey, failureText: TextKey) => (request: WorkbookRequest) =>
    attempt(failureText, async () => {
      const { fileName } = await whileBusy(request())
      setMessage(t(doneText, { fileName }))
    })
  const handleDownloadTemplate = write(texts.templateCreated, texts.templateError)
  const handleExport = write(texts.exportCreated, texts.exportError)

  const commit = (request: () => Promise<ImportCommitResult>, onImportSuccess: () => void) =>
    attempt(texts.importError, async () => {
      const { created, skipped, errorCount } = await whileBusy(request())
      setMessage(t(texts.importResult, { created, skipped, errorCount }))
      onImportSuccess()
    })

  const handleImport = ({ selectImportFile, previewImport, commitImport }: ImportRequests, onSuccess: () => void) =>
    attempt(texts.importError, async () => {
      const choice = await selectImportFile()
      if (!choice.success) return
      const { token } = choice
      const preview = await whileBusy(previewImport(token))
      const summary = describeImport(preview, texts)
      if (preview.validCount === 0) return setError(summary)

      const repeated = fileDuplicateCountOf(preview)
      confirm({
        title: t(texts.importTitle),
        message: texts.importQuestion ? `${summary}\n\n${t(texts.importQuestion)}` : summary,
        confirmText: t(texts.importButton),
        checkboxLabel: repeated > 0 ? t('common.import_file_dup_include', { count: repeated }) : undefined,
        onConfirm: includeFileRepeated =>
          commit(() => (repeated > 0 ? commitImport(token, { includeFileRepeated }) : commitImport(token)), onSuccess),
      })
    })

  return {
    loading: runningCount > 0,
    dialog,
    handleDownloadTemplate,
    handleExport,
    templateItem: request => item('common.excel_template', () => handleDownloadTemplate(request)),
    exportItem: request => item(texts.exportItem, () => goToUnreadDate() || handleExport(request)),
    importItem: (requests, onSuccess) => item('common.excel_import', () => handleImport(requests, onSuccess)),
    folderItem: item('common.open_export_folder', () =>
      attempt('common.export_folder_error', api.rapor.openExportFolder),
    ),
  }
}

function item(label: TextKey, onSelect: () => void): ExcelMenuItem {
  return { key: label, label: t(label), onSelect }
}
