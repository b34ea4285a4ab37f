import { useState } from 'react'
import type { ProductFilters } from '../../shared/api/stok'
import { api } from '../api'
import { useT } from '../i18n'
import { Dialog } from '../kit/Dialog'
import { ExcelMenu } from '../kit/ExcelMenu'
import type { ExcelTexts } from '../kit/excelTexts'
import { Form } from '../kit/Form'
import { DateField } from '../kit/fields'
import type { ActionState } from '../kit/useAction'
import { useExcelOperations } from '../kit/useExcelOperations'
import { useForm } from '../kit/useForm'
import { dateBounds } from '../utils/dateRangePresets'
import { searchedSince } from '../utils/dates'

const TEXTS: ExcelTexts = {
  templateCreated: 'stok.template_created',
  templateError: 'stok.template_error',
  exportItem: 'stok.excel_export_products',
  exportCreated: 'stok.excel_created',
  exportError: 'stok.excel_error',
  importTitle: 'stok.import_confirm_title',
  importQuestion: null,
  importButton: 'stok.import_btn',
  importResult: 'stok.import_result',
  importError: 'stok.import_error',
  totalCount: 'stok.import_total_rows',
  validCount: 'stok.import_valid',
  duplicateCount: 'stok.import_duplicates',
  errorCount: 'stok.import_errors_label',
  errorsTitle: 'stok.import_errors_title',
  errorRow: 'stok.import_error_row',
  duplicatesTitle: 'stok.import_skip_title',
  duplicateRow: 'stok.import_skip_row',
}

interface StokExcelMenuProps {
  filters: ProductFilters
  /** The list's lines, in which everything here reports. */
  action: ActionState
  onImported: () => void
}

/** The workbooks of the product list. That of the movements asks for its period first. */
export function StokExcelMenu({ filters, action, onImported }: StokExcelMenuProps) {
  const t = useT()
  const excel = useExcelOperations(action, TEXTS)
  const [isAskingPeriod, setIsAskingPeriod] = useState(false)
  const closeDialog = () => setIsAskingPeriod(false)
  const period = useForm({
    initial: { from: '', to: '' },
    asksBeforeLeaving: false,
    // Not waited for: ten years of movements take a while, and the list can be used meanwhile.
    save: async ({ from, to }) => {
      void excel.handleExport(() => api.stok.exportMovements(dateBounds(from, to)))
    },
    onSaved: closeDialog,
  })

  return (
    <>
      <ExcelMenu
        isBusy={excel.loading}
        items={[
          excel.templateItem(api.stok.downloadTemplate),
          excel.importItem(api.stok, onImported),
          excel.exportItem(() => api.stok.exportList(filters)),
          { key: 'movements', label: t('stok.excel_export_movements'), onSelect: () => setIsAskingPeriod(true) },
          excel.folderItem,
        ]}
      />
      {isAskingPeriod && (
        <Dialog title={t('stok.export_movements_title')} onClose={closeDialog}>
          <Form
            form={period}
            isInDialog
            submitLabel={t('common.excel_export')}
            buttons={
              <button type="button" className="btn" onClick={closeDialog}>
                {t('common.cancel')}
              </button>
            }
          >
            <DateField {...period.field('from')} ahead={0} label={t('common.start_date')} />
            <DateField
              {...period.field('to')}
              ahead={0}
              since={period.values.from || searchedSince()}
              label={t('common.end_date')}
            />
          </Form>
        </Dialog>
      )}
      {excel.dialog}
    </>
  )
}
