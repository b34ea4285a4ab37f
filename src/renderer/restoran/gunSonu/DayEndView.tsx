import { type FormEvent, useState } from 'react'
import type { DayEndSummary } from '../../../shared/api/restoran'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { goToUnreadDate } from '../../kit/CalendarInput'
import { DateField } from '../../kit/fields'
import { useFocusAfter } from '../../kit/focus'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useCurrentPeriod } from '../../kit/useCurrentPeriod'
import { formatDate, todayStr } from '../../utils/dates'
import { SlipText } from '../print/SlipText'
import { DayEndFigures } from './DayEndFigures'
import { DayEndPayments } from './DayEndPayments'

type Job = 'show' | 'preview' | 'print'

/** Nobody ends a day before this hour. Until then, the one that stands there is still to be printed. */
const NOON = 12

/** Nothing loads by itself, and preview and print take the date in the field, whichever day the summary shows. */
export function DayEndView() {
  const t = useT()
  const { dayEnd } = api.restoran
  const [date, setDate] = useCurrentPeriod(todayStr, () => new Date().getHours() < NOON)
  const [summary, setSummary] = useState<DayEndSummary>()
  const [preview, setPreview] = useState<string>()
  const action = useAction()
  const [pressed, setPressed] = useState<Job>()
  const previewButton = useFocusAfter(preview !== undefined)

  const run = (job: Job, work: () => Promise<unknown>, failureText: TextKey) => {
    if (goToUnreadDate()) return
    setPressed(job)
    void action.run(work, failureText)
  }

  const show = (event: FormEvent) => {
    event.preventDefault()
    run(
      'show',
      async () => {
        setPreview(undefined)
        setSummary(await dayEnd.get(date))
      },
      'restoran.gunsonu_load_error',
    )
  }
  const showPreview = () =>
    run('preview', async () => setPreview((await dayEnd.preview(date)).text), 'restoran.gunsonu_preview_error')
  const print = () =>
    run('print', () => dayEnd.print(date).then(() => t('restoran.gunsonu_printed')), 'restoran.gunsonu_print_error')

  const stateOf = (job: Job) => ({ disabled: action.isBusy || !date, 'aria-busy': action.isBusy && job === pressed })
  return (
    <div className="stack">
      <Block title={t('restoran.gunsonu_title')}>
        <p className="hint">{t('restoran.gunsonu_hint')}</p>
        <form className="bar labels" noValidate onSubmit={show}>
          <DateField label={t('restoran.gunsonu_date')} ahead={0} value={date} onChange={setDate} />
          <button type="submit" className="btn primary" {...stateOf('show')}>
            {t('restoran.gunsonu_show')}
          </button>
          <button ref={previewButton} type="button" className="btn" {...stateOf('preview')} onClick={showPreview}>
            {t('restoran.gunsonu_preview')}
          </button>
          <button type="button" className="btn" {...stateOf('print')} data-once onClick={print}>
            {t('restoran.gunsonu_print')}
          </button>
        </form>
        <MessageLine error={action.error} message={action.message} />
      </Block>
      {preview !== undefined && (
        <Block
          title={t('restoran.gunsonu_preview_title')}
          aside={
            <button type="button" className="btn small" onClick={() => setPreview(undefined)}>
              {t('restoran.gunsonu_close_preview')}
            </button>
          }
        >
          <SlipText text={preview} label={t('restoran.gunsonu_receipt_title')} />
        </Block>
      )}
      {summary && (
        <Block title={t('restoran.gunsonu_receipt_date', { date: formatDate(summary.date) })}>
          <DayEndFigures day={summary} />
          <DayEndPayments day={summary} />
        </Block>
      )}
    </div>
  )
}
