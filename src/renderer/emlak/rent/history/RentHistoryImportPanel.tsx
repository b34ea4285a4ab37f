/*
 * Shows what a chosen rent file would do before it is committed: the row figures, the errors and
 * conflicts found, the cash account to book into, and the buttons that commit or cancel. It keeps
 * no state of its own; the session, the choice and the busy flag come from useRentHistoryImport,
 * and every change goes back through that hook's callbacks. Errors and conflicts take the same
 * path through one helper, which turns each list into a single block of text.
 */
import type { RentConflict } from '../../../../shared/api/emlak'
import { t, useT } from '../../../i18n'
import { Block } from '../../../kit/Block'
import { describeLeftOut } from '../../../kit/describeImport'
import { SelectField } from '../../../kit/fields'
import { MessageLine } from '../../../kit/MessageLine'
import { recordOption } from '../../../utils/labels'
import { formatCurrency } from '../../../utils/money'
import { findPastRentAccount, NEW_CASH_ACCOUNT_CHOICE, type RentHistoryImport } from './useRentHistoryImport'

/**
 * Counts for each list by itself, so ten errors and ten conflicts can stand on the panel together.
 */
const MAX_LISTED_ISSUES = 10

/** What the chosen file would write, and into which cash account. */
export function RentHistoryImportPanel({ session, action, setChoice, cancel, commit }: RentHistoryImport) {
  const t = useT()
  // Null until a file has been previewed, and again after a cancel or a finished import. useT
  // stays above this return because React needs the same hooks on every render.
  if (!session) return null
  const { preview, accounts, choice } = session
  const { errors, conflicts } = preview
  const figures = [
    t('common.import_total_rows', { count: preview.totalRows }),
    t('emlak.imp_rent_valid', { count: preview.validCount, amount: formatCurrency(preview.totalKurus) }),
    t('emlak.imp_rent_partial', { count: preview.partialCount }),
    t('emlak.imp_rent_skipped', { count: preview.skippedCount }),
    t('common.import_error_count', { count: errors.length }),
    ...describeLeftOut(preview.leftOut),
  ]
  // Offered only while no listed account bears the past-rent name. Its value is a marker, not an
  // id; the commit swaps it for the id of the account it creates.
  const newAccount = {
    value: NEW_CASH_ACCOUNT_CHOICE,
    label: t('emlak.imp_rent_account_new', { name: t('emlak.imp_rent_account_name') }),
  }

  return (
    <Block title={t('emlak.imp_rent_panel_title')}>
      <div className="box estate-import">
        <p role="status">{figures.join('\n')}</p>
        <MessageLine
          error={listIssues(t('emlak.imp_rent_blocked'), errors, error => t('common.import_error_row', { ...error }))}
          warning={listIssues(t('emlak.imp_rent_conflict_title'), conflicts, describeConflict)}
          info={errors.length === 0 && preview.validCount === 0 ? t('emlak.imp_rent_nothing') : ''}
        />
        <SelectField
          label={t('emlak.imp_rent_account_label')}
          options={[...(findPastRentAccount(accounts) ? [] : [newAccount]), ...accounts.map(recordOption)]}
          value={choice}
          onChange={setChoice}
          disabled={action.isBusy}
        />
        <p className="hint">{t('emlak.imp_rent_pano_warning')}</p>
        <div className="bar">
          <button
            type="button"
            className="btn primary"
            disabled={action.isBusy || !preview.canCommit}
            aria-busy={action.isBusy}
            onClick={commit}
          >
            {t('emlak.imp_rent_btn_commit')}
          </button>
          <button type="button" className="btn" disabled={action.isBusy} onClick={cancel}>
            {t('common.cancel')}
          </button>
        </div>
      </div>
    </Block>
  )
}

/** Empty when there are none. */
function listIssues<Issue>(title: string, issues: Issue[], describe: (issue: Issue) => string): string {
  if (issues.length === 0) return ''
  const lines = [title, ...issues.slice(0, MAX_LISTED_ISSUES).map(describe)]
  // With 13 issues the text is the title, ten described rows and a last line "… +3".
  if (issues.length > MAX_LISTED_ISSUES) lines.push(`… +${issues.length - MAX_LISTED_ISSUES}`)
  return lines.join('\n')
}

function describeConflict({ row, name, period, db_paid_kurus: held, file_pay_kurus: inFile }: RentConflict): string {
  return t('emlak.imp_rent_conflict_row', { row, name, period, db: formatCurrency(held), file: formatCurrency(inFile) })
}
