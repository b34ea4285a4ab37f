/*
 * Lists the rents still unpaid in a chosen month and books payments on them. loadMonth fetches the
 * rows together with the month's report, groupRents sorts them into blocks, and a RentRow offers
 * to collect the rest after a question or a part through a form beneath it. Both ways end in
 * `pay`, and while either is under way all rows are locked. The Excel menu and the import of past
 * rents sit beside this and report through the import's own action, apart from the payments.
 */
import { useState } from 'react'
import type { RentMonthReport, UnpaidRent } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { CollectForm } from '../../kit/CollectForm'
import { ExcelMenu } from '../../kit/ExcelMenu'
import { Figures } from '../../kit/Figures'
import { FormField } from '../../kit/FormField'
import { MonthInput } from '../../kit/inputs'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { StatusBadge } from '../../kit/StatusBadge'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useCurrentPeriod } from '../../kit/useCurrentPeriod'
import { useExcelOperations } from '../../kit/useExcelOperations'
import { useRequest } from '../../kit/useRequest'
import { currentMonth, todayStr } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'
import { RentHistoryImportPanel } from './history/RentHistoryImportPanel'
import { useRentHistoryImport } from './history/useRentHistoryImport'
import { RentRow } from './RentRow'
import { formatYearMonthLabel, groupRents } from './rentGroups'

export function RentTracking({ onSelectProperty }: { onSelectProperty: (propertyId: number) => void }) {
  const t = useT()
  // The rent whose part form is open, null for none. One id means one form: opening it on another
  // row closes the first.
  const [partialId, setPartialId] = useState<number | null>(null)
  // Tells the hook whether a part form is open. `pay` books on whatever month is current when it
  // is called, so a month changing under an open form would change where the payment goes.
  const [month, setMonth] = useCurrentPeriod(currentMonth, () => partialId !== null)
  const { data, error, reload } = useRequest(loadMonth, [month], 'emlak.kira_load_error')
  const action = useAction(reload)
  const history = useRentHistoryImport(reload)
  const excel = useExcelOperations(history.action, {
    exportCreated: 'emlak.kira_export_success',
    exportError: 'emlak.kira_export_error',
  })
  const { confirm, dialog } = useConfirm()
  // A part payment runs inside CollectForm and not through `action`, so `action.isBusy` does not
  // cover it. Without this flag the other rows could be collected meanwhile.
  const [isPayingPart, setIsPayingPart] = useState(false)
  // The rows of the month before stay while the next one loads or fails, but a click must not book them on it.
  const isLocked = action.isBusy || isPayingPart || data?.month !== month

  // Without a part, the request names no amount. The date is today's even when an earlier month is
  // chosen: March's rent collected in May carries a date in May and the period of March.
  const pay = (rent: UnpaidRent, part: { pay_kurus?: number } = {}) =>
    api.emlak.rents.recordPayment(rent.id, { payment_date: todayStr(), rent_period: month, ...part })

  // Names what is still open, not the full rent, since part of it may have been paid before.
  const collectAll = (rent: UnpaidRent) =>
    confirm({
      title: t('emlak.kira_record_title'),
      message: t('emlak.kira_record_message', { amount: formatCurrency(rent.remaining_kurus), title: rent.title }),
      confirmText: t('emlak.kira_record_confirm'),
      onConfirm: () => action.run(() => pay(rent), 'emlak.kira_record_error'),
    })

  // Called as a plain function on purpose: as a component defined in here it would be a new type
  // on every render, and React would mount the form afresh and lose what was typed.
  const partialForm = (rent: UnpaidRent) => (
    <CollectForm
      remainingKurus={rent.remaining_kurus}
      asks="amount"
      texts={{
        amount: 'emlak.kira_partial_amount',
        fillRemaining: 'emlak.commission_pay_all',
        exceeds: 'emlak.kira_partial_exceeds',
        failure: 'emlak.kira_record_error',
      }}
      collect={({ amount_kurus }) => {
        // Locks the rows before the request leaves. The `finally` unlocks them after a failure too
        // and still passes the failure on to CollectForm.
        setIsPayingPart(true)
        return pay(rent, { pay_kurus: amount_kurus }).finally(() => setIsPayingPart(false))
      }}
      onCollected={() => {
        // This payment did not go through `action`, so an older message there has to be cleared by
        // hand and the month loaded again from here.
        setPartialId(null)
        action.clear()
        reload()
      }}
      onCancel={() => setPartialId(null)}
    />
  )

  const showMonth = (chosen: string) => {
    // An emptied field names no month to load, so the one in use stays.
    if (!chosen) return
    // An open form belongs to a rent of the month being left and would book it on the new one, so
    // it closes along with the change. The old message goes for the same reason: it spoke of the
    // other month.
    setMonth(chosen)
    setPartialId(null)
    action.clear()
  }

  return (
    <>
      <div className="bar">
        <h2>{t('emlak.kira_title')}</h2>
        <div className="push bar">
          <FormField label={`${t('emlak.kira_month_label')}:`}>
            <MonthInput value={month} onChange={showMonth} />
          </FormField>
          <ExcelMenu
            isBusy={excel.loading || history.action.isBusy}
            items={[
              excel.exportItem(() => api.rapor.exportExcel('rentReport', { month })),
              excel.folderItem,
              {
                ...excel.templateItem(api.emlak.imports.rentHistory.downloadTemplate),
                label: t('emlak.imp_rent_menu_template'),
              },
              { key: 'import', label: t('emlak.imp_rent_menu_import'), onSelect: history.start },
            ]}
          />
        </div>
      </div>
      {data && data.report.propertyCount > 0 && <MonthFigures report={data.report} />}
      <MessageLine error={history.action.error} message={history.action.message} />
      <RentHistoryImportPanel {...history} />
      <p className="hint">{t('emlak.kira_hint')}</p>
      <MessageLine error={action.error || error} message={action.message} />
      {!data && !error && <Loading />}
      {data?.rents.length === 0 && (
        <p className="muted">{t('emlak.kira_empty', { month: formatYearMonthLabel(data.month) })}</p>
      )}
      {data &&
        groupRents(data.rents, { month: data.month, today: todayStr() }).map(({ label, tone, rents }) => (
          <Block
            key={label}
            title={
              <>
                <StatusBadge tone={tone}>{t(label)}</StatusBadge> {t('emlak.kira_group_count', { count: rents.length })}
              </>
            }
          >
            <ul className="records estate-rents">
              {rents.map(rent => (
                <RentRow
                  key={rent.id}
                  rent={rent}
                  isLocked={isLocked}
                  onOpen={() => onSelectProperty(rent.id)}
                  onCollectPart={() => setPartialId(rent.id)}
                  onCollectAll={() => collectAll(rent)}
                  form={rent.id === partialId && partialForm(rent)}
                />
              ))}
            </ul>
          </Block>
        ))}
      {dialog}
    </>
  )
}

async function loadMonth(month: string) {
  // The two requests run side by side, and if either fails the whole load fails, so rows do not
  // appear without their figures.
  const [rents, report] = await Promise.all([api.emlak.rents.listUnpaid(month), api.emlak.rents.monthReport(month)])
  // The month is taken from the answer, and the lock compares it with the chosen one. After a
  // change from March to April, the rows of March stay locked until an answer for April is there.
  // Both must therefore be written in the same form, or the rows would never unlock.
  return { month: report.month, rents, report }
}

/**
 * The sums come ready from the report, in kurus, and cover the whole month, paid rents included,
 * while the list below holds the unpaid ones. The remaining sum loses its 'out' tone once nothing
 * is open.
 */
function MonthFigures({ report }: { report: RentMonthReport }) {
  const t = useT()
  return (
    <Figures
      small
      figures={[
        { label: t('emlak.kira_summary_total'), value: formatCurrency(report.totalKurus) },
        { label: t('emlak.kira_summary_paid'), value: formatCurrency(report.paidKurus), tone: 'in' },
        {
          label: t('emlak.kira_summary_remaining'),
          value: formatCurrency(report.remainingKurus),
          tone: report.remainingKurus > 0 ? 'out' : undefined,
          isTotal: true,
          note: t('emlak.kira_summary_count', { unpaid: report.unpaidCount, total: report.propertyCount }),
        },
      ]}
    />
  )
}
