import { useState } from 'react'
import type { DateRange } from '../../shared/api/contract'
import type { ExportResult } from '../../shared/api/files'
import { api } from '../api'
import { type TextKey, useT } from '../i18n'
import { goToUnreadDate } from '../kit/CalendarInput'
import { ExcelMenu } from '../kit/ExcelMenu'
import { DateRangeInput } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { type ActionState, useAction } from '../kit/useAction'
import { dateBounds } from '../utils/dateRangePresets'

/** An account's statement and workbook. Their dates are their own; the list of movements has others. */
export function AccountExports({ accountId }: { accountId: number }) {
  const t = useT()
  const [{ from, to }, setDates] = useState({ from: '', to: '' })
  // Making a long statement takes a while; the workbook needn't wait for it.
  const statement = useAction()
  const workbook = useAction()
  const folder = useAction()
  const actions = [statement, workbook, folder]

  const start = (action: ActionState, work: () => Promise<unknown>, failureText: TextKey) => {
    if (goToUnreadDate()) return
    for (const other of actions) other.clear()
    void action.run(work, failureText)
  }
  const makeFile = async (
    request: (accountId: number, range: DateRange) => Promise<ExportResult>,
    doneText: 'cari.pdf_created' | 'cari.excel_created',
  ) => {
    const { fileName } = await request(accountId, dateBounds(from, to))
    return t(doneText, { fileName })
  }

  return (
    <>
      <div className="bar title-when-low">
        <h3>{t('cari.export_section')}</h3>
        <DateRangeInput
          from={from}
          to={to}
          onChange={(from, to) => setDates({ from, to })}
          fromLabel={t('cari.start_date_aria')}
          toLabel={t('cari.end_date_aria')}
        />
        <button
          type="button"
          className="btn"
          disabled={statement.isBusy}
          aria-busy={statement.isBusy}
          onClick={() =>
            start(statement, () => makeFile(api.cari.exportStatement, 'cari.pdf_created'), 'cari.pdf_error')
          }
        >
          {t(statement.isBusy ? 'cari.generating' : 'cari.pdf_download')}
        </button>
        <ExcelMenu
          isBusy={workbook.isBusy}
          items={[
            {
              key: 'export',
              label: t(workbook.isBusy ? 'cari.generating' : 'common.excel_export'),
              onSelect: () =>
                start(workbook, () => makeFile(api.cari.exportTransactions, 'cari.excel_created'), 'cari.excel_error'),
            },
            {
              key: 'folder',
              label: t('common.open_export_folder'),
              onSelect: () => start(folder, api.rapor.openExportFolder, 'common.export_folder_error'),
            },
          ]}
        />
      </div>
      <MessageLine
        error={actions.find(action => action.error)?.error}
        message={actions.find(action => action.message)?.message}
      />
    </>
  )
}
