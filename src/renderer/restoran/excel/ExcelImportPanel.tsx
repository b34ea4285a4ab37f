import { type ReactNode, useState } from 'react'
import { api } from '../../api'
import { useT } from '../../i18n'
import { ExcelMenu, type ExcelMenuItem } from '../../kit/ExcelMenu'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useExcelOperations } from '../../kit/useExcelOperations'
import { ImportPreviewDialog, type Preview, type WorkbookName } from './ImportPreviewDialog'

interface ExcelImportPanelProps {
  workbook: WorkbookName
  onImported: () => void
  /** For a screen that an import sets back: asks about what would be lost, and then goes on. */
  beforeImport?: (go: () => void) => void
  /** What the toolbar begins with. */
  start: ReactNode
  /** Buttons that stand before the Excel menu. */
  children?: ReactNode
}

/** A toolbar with export, template and import of a workbook that is taken whole or not at all. */
export function ExcelImportPanel(props: ExcelImportPanelProps) {
  const { workbook, onImported, beforeImport = go => go(), start, children } = props
  const t = useT()
  const requests = api.restoran.workbooks[workbook]
  const action = useAction()
  const excel = useExcelOperations(action)
  const [chosen, setChosen] = useState<{ token: string; preview: Preview }>()

  const choose = () =>
    action.run(async () => {
      const choice = await requests.selectImportFile()
      if (choice.success) setChosen({ token: choice.token, preview: await requests.previewImport(choice.token) })
    }, 'common.import_error')

  const commit = (token: string) => {
    setChosen(undefined)
    void action.run(async () => {
      const { created, updated } = await requests.commitImport(token)
      onImported()
      return t(`restoran.${workbook}_excel_done`, { created, updated })
    }, 'common.import_error')
  }

  const items: ExcelMenuItem[] = [
    excel.exportItem(requests.export),
    excel.templateItem(requests.downloadTemplate),
    { key: 'import', label: t('common.excel_import'), onSelect: () => beforeImport(choose) },
  ]
  const isBusy = action.isBusy || excel.loading
  return (
    <>
      <div className="bar">
        {start}
        <div className="push">
          {children}
          <ExcelMenu isBusy={isBusy} items={items.map(item => ({ ...item, disabled: isBusy }))} />
        </div>
      </div>
      <MessageLine error={action.error} message={action.message} />
      {chosen && (
        <ImportPreviewDialog
          workbook={workbook}
          preview={chosen.preview}
          onConfirm={() => commit(chosen.token)}
          onClose={() => setChosen(undefined)}
        />
      )}
    </>
  )
}
