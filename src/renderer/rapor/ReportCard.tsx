import { type FormEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { MessageLine } from '../kit/MessageLine'
import { ExportButton } from './ExportButton'
import { type ExportTexts, useReportExport } from './useReportExport'

/** With less room above the window's edge, nobody would see that the answer has come. */
const LEAST_IN_SIGHT = 200

export type ReportTab = ReturnType<typeof useReportTab>

/** What the cards of a tab share: one export at a time, and only the latest action is reported on. */
export function useReportTab(exportTexts?: ExportTexts) {
  // Without a card, all of them have been asked for anew.
  const [latest, setLatest] = useState<{ card?: string; isExport?: boolean }>({})
  return { ...useReportExport(exportTexts), latest, setLatest }
}

interface ReportCardProps {
  tab: ReportTab
  title: string
  /** What the report is asked for by. */
  fields?: ReactNode
  request: { data: unknown; error: string; isLoading: boolean }
  onShow: () => void
  onExport: () => void
  /** For the card that the tab is about. */
  isMain?: boolean
  /** Its export button doesn't change while an export runs. */
  isExportQuiet?: boolean
  /** The answer holds nothing to export: the button and the tools are left out. */
  isEmpty?: boolean
  /** Stands before the export button. */
  tools?: ReactNode
  children: ReactNode
}

/** A report that waits for its button. What became of an action is said in the card where the user looks. */
export function ReportCard(props: ReportCardProps) {
  const { tab, title, fields, request, onShow, onExport, isMain, isExportQuiet, isEmpty, tools, children } = props
  const t = useT()
  const card = useId()
  const show = (event: FormEvent) => {
    event.preventDefault()
    tab.setLatest({ card })
    onShow()
  }
  const exportReport = () => {
    if (tab.isExporting) return
    tab.setLatest({ card, isExport: true })
    onExport()
  }
  const answer = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!answer.current || tab.latest.card !== card) return
    const isLow = answer.current.getBoundingClientRect().top > innerHeight - LEAST_IN_SIGHT
    if (isLow) answer.current.parentElement!.scrollIntoView({ block: 'nearest' })
  }, [request.data])
  const isShown = request.data !== undefined
  const isLatest = (tab.latest.card ?? card) === card
  const lines = tab.latest.isExport ? tab : { error: request.isLoading ? '' : request.error, message: '' }
  return (
    <Block title={title}>
      <form className="bar" noValidate onSubmit={show}>
        {fields}
        <button type="submit" className={isMain ? 'btn primary' : 'btn'} aria-busy={request.isLoading}>
          {t('raporlar.show_report')}
        </button>
        {isShown && !isEmpty && (
          <div className="push">
            {tools}
            <ExportButton isExporting={tab.isExporting && !isExportQuiet} onClick={exportReport} />
          </div>
        )}
      </form>
      {isLatest && <MessageLine error={lines.error} message={lines.message} />}
      {isShown && (
        <div ref={answer} className="stack">
          {children}
        </div>
      )}
    </Block>
  )
}
