import type { ImportCounts, WorkbookPreview } from '../../../shared/api/restoran'
import { type TextKey, useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { describeLeftOut } from '../../kit/describeImport'
import { MessageLine } from '../../kit/MessageLine'

const MAX_LISTED_ERRORS = 50

/** Each workbook's groups of records, in the order in which they are told. */
const GROUPS = {
  menu: { items: 'restoran.menu_excel_totals_items', categories: 'restoran.menu_excel_totals_categories' },
  maliyet: {
    ingredients: 'restoran.maliyet_excel_totals_ingredients',
    recipes: 'restoran.maliyet_excel_totals_recipes',
    expenses: 'restoran.maliyet_excel_totals_expenses',
  },
} satisfies Record<string, Record<string, TextKey>>

export type WorkbookName = keyof typeof GROUPS
export type Preview = WorkbookPreview<Record<string, Partial<ImportCounts>>>

interface ImportPreviewDialogProps {
  workbook: WorkbookName
  preview: Preview
  onConfirm: () => void
  onClose: () => void
}

export function ImportPreviewDialog({ workbook, preview, onConfirm, onClose }: ImportPreviewDialogProps) {
  const t = useT()
  const { totals, errors, valid, totalRows } = preview
  const leftOutLines = preview.leftOut.flatMap(({ sheet, ...leftOut }) =>
    describeLeftOut(leftOut).map(line => `${sheet} - ${line}`),
  )
  const prefix = `restoran.${workbook}_excel` as const
  const changesNothing = Object.values(totals).every(counts => !counts.create && !counts.update)
  const errorLines = errors.slice(0, MAX_LISTED_ERRORS).map(error => t(`${prefix}_error_row`, { ...error }))
  const unlistedCount = errors.length - errorLines.length
  return (
    <Dialog title={t(`${prefix}_preview_title`)} size={valid ? undefined : 'large'} onClose={onClose}>
      <div>
        <p>{t('common.import_total_rows', { count: totalRows })}</p>
        {Object.entries<TextKey>(GROUPS[workbook]).map(([group, text]) => (
          <p key={group}>{t(text, { ...totals[group] })}</p>
        ))}
        {leftOutLines.map(line => (
          <p key={line}>{line}</p>
        ))}
      </div>
      {valid && changesNothing && <MessageLine info={t(`${prefix}_no_changes`)} />}
      {!valid && (
        <div className="box danger" role="alert">
          <h3>{t(`${prefix}_errors_title`, { count: errors.length })}</h3>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it */}
          <ul className="import-errors" tabIndex={0}>
            {errorLines.map((line, index) => (
              <li key={index}>{line}</li>
            ))}
          </ul>
          {unlistedCount > 0 && <p>{t(`${prefix}_errors_more`, { count: unlistedCount })}</p>}
          <p>{t(`${prefix}_fix_note`)}</p>
        </div>
      )}
      <div className="foot">
        <button type="button" className="btn" data-autofocus onClick={onClose}>
          {t('common.close')}
        </button>
        {valid && (
          <button type="button" className="btn primary" onClick={onConfirm}>
            {t(`${prefix}_confirm`)}
          </button>
        )}
      </div>
    </Dialog>
  )
}
