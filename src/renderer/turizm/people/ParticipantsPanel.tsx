import { type ReactNode, useState } from 'react'
import type { ParticipantView, ServiceKind } from '../../../shared/api/turizm'
import { sumOf } from '../../../shared/arithmetic'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { DataTable } from '../../kit/DataTable'
import { Figures } from '../../kit/Figures'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { formatCurrency } from '../../utils/money'
import { moneyFigure } from '../figures'
import type { People } from '../records/useRecordDetail'
import { type OpenRest, ParticipantFormDialog } from './ParticipantFormDialog'
import { ParticipantPaymentDialog } from './ParticipantPaymentDialog'
import { PARTICIPANT_COLUMNS } from './participantColumns'

interface ParticipantsPanelProps {
  variant: ServiceKind | 'tour'
  people: People
  /** After every change; the record's figures follow its people. */
  onChanged: () => void
  /** What deleting the only person does to the record. */
  lastPersonWarning?: string
  /** The record was paid as a whole, which its first person undoes. */
  parentPaid?: boolean
  /** The tour's own income, which its first person cancels. */
  tourIncomeKurus?: number
  capacity?: number | null
  defaultPriceKurus?: number
  openRest?: OpenRest
  priceLocked?: boolean
  /** Notices over the table. */
  children?: ReactNode
}

type OpenDialog = { name: 'form'; person?: ParticipantView } | { name: 'payment'; person: ParticipantView }

/** The travellers of a tour or a service, with what each owes and has paid. */
export function ParticipantsPanel(props: ParticipantsPanelProps) {
  const { variant, people, onChanged, capacity } = props
  const { rows } = people
  const t = useT()
  const [open, setOpen] = useState<OpenDialog>()
  const [deletedId, setDeletedId] = useState<number>()
  const deleting = useAction(onChanged)
  const { confirm, dialog } = useConfirm()
  const texts = variantTexts(variant)

  const add = () => {
    const question = {
      title: t('turizm.katilimci_first_paid_title'),
      confirmText: t('turizm.katilimci_first_paid_confirm'),
      onConfirm: () => setOpen({ name: 'form' }),
    }
    if (props.parentPaid) {
      const [message, warning] = [t('turizm.katilimci_first_paid_message'), t('turizm.katilimci_first_paid_warning')]
      confirm({ ...question, message, warning })
    } else if (props.tourIncomeKurus) {
      const amount = formatCurrency(props.tourIncomeKurus)
      confirm({ ...question, message: t('turizm.katilimci_first_income_message', { amount }) })
    } else question.onConfirm()
  }

  const remove = ({ id, full_name, cari_account_id, paid_kurus, remaining_kurus }: ParticipantView) => {
    // Who has paid something can't go.
    const isOwed = cari_account_id !== null && remaining_kurus > 0 && paid_kurus === 0
    const debtWarning = isOwed ? t('common.removed_due', { amount: formatCurrency(remaining_kurus) }) : undefined
    confirm({
      title: t('turizm.katilimci_delete_title'),
      message: t('turizm.katilimci_delete_message', { name: full_name }),
      warning: rows.length === 1 ? props.lastPersonWarning : debtWarning,
      confirmText: t('common.delete'),
      onConfirm: () =>
        deleting.run(() => {
          setDeletedId(id)
          return api.turizm.participants.delete(id)
        }, 'turizm.katilimci_delete_error'),
    })
  }

  const isDisabled = (person: ParticipantView) => deleting.isBusy && person.id === deletedId
  const closing = {
    onCancel: () => setOpen(undefined),
    onSaved: () => {
      setOpen(undefined)
      deleting.clear()
      onChanged()
    },
  }
  const count = capacity ? t('turizm.tur_capacity_persons', { sold: rows.length, capacity }) : rows.length

  return (
    <Block
      title={`${t(texts.title)} (${count})`}
      aside={
        <button type="button" className="btn" onClick={add}>
          {t(texts.add)}
        </button>
      }
    >
      <MessageLine error={deleting.error || people.error} />
      {rows.length > 0 && <Figures small bare figures={participantSums(rows)} />}
      {Boolean(capacity) && rows.length > capacity! && (
        <p className="msg warning" role="alert">
          {t('turizm.katilimci_capacity_over', { count: rows.length, capacity: capacity! })}
        </p>
      )}
      {props.children}
      <DataTable
        isWhole
        height="low"
        columns={PARTICIPANT_COLUMNS}
        rows={rows}
        emptyText={t(texts.empty)}
        actions={[
          {
            label: 'turizm.katilimci_btn_pay',
            onClick: person => setOpen({ name: 'payment', person }),
            isHidden: person => person.remaining_kurus <= 0,
            isDisabled,
          },
          { label: 'common.edit', onClick: person => setOpen({ name: 'form', person }), isDisabled },
          { label: 'common.delete', onClick: remove, isDanger: true, isDisabled },
        ]}
      />
      {open?.name === 'form' && (
        <ParticipantFormDialog
          {...closing}
          parent={people.parent}
          participant={open.person}
          defaultPriceKurus={props.defaultPriceKurus}
          openRest={props.openRest}
          priceLocked={props.priceLocked}
        />
      )}
      {open?.name === 'payment' && <ParticipantPaymentDialog {...closing} participant={open.person} />}
      {dialog}
    </Block>
  )
}

function variantTexts(variant: ServiceKind | 'tour'): Record<'title' | 'add' | 'empty', TextKey> {
  if (variant === 'tour') {
    return { title: 'turizm.katilimci_section_title', add: 'turizm.katilimci_add_btn', empty: 'turizm.katilimci_empty' }
  }
  return {
    title: `turizm.katilimci_title_${variant}`,
    add: `turizm.katilimci_add_btn_${variant}`,
    empty: `turizm.katilimci_empty_${variant}`,
  }
}

function participantSums(rows: readonly ParticipantView[]) {
  const sum = (field: `${'price' | 'paid' | 'remaining'}_kurus`) => sumOf(rows, person => person[field])
  return [
    moneyFigure('turizm.katilimci_summary_total', sum('price_kurus')),
    moneyFigure('turizm.katilimci_summary_paid', sum('paid_kurus')),
    moneyFigure('turizm.katilimci_summary_remaining', sum('remaining_kurus')),
  ]
}
