import { useState } from 'react'
import type { OpenTabSummary } from '../../../shared/api/restoran'
import { MAX_TABLE_NAME_LENGTH } from '../../../shared/api/restoran/tables'
import { useT } from '../../i18n'
import { useLostFocus } from '../../kit/focus'
import { TextInput } from '../../kit/inputs'
import { StatusBadge } from '../../kit/StatusBadge'
import { formatTime } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'

const SHORT_NAME_LENGTH = 3

interface BusyTableTileProps {
  tab: OpenTabSummary
  /** The tab stands under a name that no table has. */
  isCustom?: boolean
  hasFocus: boolean
  onSelect: (tabId: number) => void
}

export function BusyTableTile({ tab, isCustom, hasFocus, onSelect }: BusyTableTileProps) {
  const t = useT()
  const note = tab.notes?.trim()
  const guests = tab.guest_count ?? 0
  return (
    <button
      ref={useLostFocus(hasFocus)}
      type="button"
      className={tab.ready_count > 0 || tab.cancel_request_count > 0 ? 'tile waiting' : 'tile busy'}
      title={note ? t('restoran.note_receipt_tab', { note }) : undefined}
      onClick={() => onSelect(tab.id)}
    >
      <TableName name={tab.table_no} isCustom={isCustom} />
      <span className="sum">{formatCurrency(tab.remaining_kurus)}</span>
      <span>
        {t('restoran.items_count', { count: tab.item_count })} · {formatTime(tab.opened_at)}
      </span>
      {(guests > 0 || note) && (
        <span>
          {guests > 0 && t('restoran.guest_badge', { count: guests })}
          {guests > 0 && note && ' · '}
          {note && <i className="sign note">📝</i>}
        </span>
      )}
      {tab.ready_count > 0 && (
        <StatusBadge tone="success">{t('restoran.kitchen_ready_badge', { count: tab.ready_count })}</StatusBadge>
      )}
      {tab.unsent_count > 0 && (
        <StatusBadge tone="info">{t('restoran.unsent_badge', { count: tab.unsent_count })}</StatusBadge>
      )}
      {tab.cancel_request_count > 0 && (
        <StatusBadge tone="danger">
          <i className="sign warn">⚠</i> {t('restoran.cancel_request_tile', { count: tab.cancel_request_count })}
        </StatusBadge>
      )}
      {tab.deposit_kurus > 0 && (
        <StatusBadge>{t('restoran.tab_payment_tile_badge', { amount: formatCurrency(tab.deposit_kurus) })}</StatusBadge>
      )}
    </button>
  )
}

interface FreeTileProps {
  name: string
  isBusy: boolean
  hasFocus: boolean
  onOpen: () => void
  onRename: () => void
}

export function FreeTile({ name, isBusy, hasFocus, onOpen, onRename }: FreeTileProps) {
  const t = useT()
  return (
    <div className="spot">
      <button ref={useLostFocus(hasFocus)} type="button" className="tile" disabled={isBusy} onClick={onOpen}>
        <TableName name={name} />
        {t('restoran.table_free')}
      </button>
      <SignButton sign="edit" look="quiet" label={t('restoran.rename_table')} onClick={onRename} />
    </div>
  )
}

interface RenameTileProps {
  name: string
  isBusy: boolean
  onRename: (name: string) => void
  onCancel: () => void
  /** Absent for the last table. */
  onDelete?: () => void
}

export function RenameTile({ name, isBusy, onRename, onCancel, onDelete }: RenameTileProps) {
  const t = useT()
  const [typed, setTyped] = useState(name)
  return (
    <form
      className="tile"
      onKeyDown={event => event.key === 'Escape' && onCancel()}
      onSubmit={event => {
        event.preventDefault()
        onRename(typed.trim())
      }}
    >
      <TextInput
        autoFocus
        aria-label={t('restoran.table_name')}
        maxLength={MAX_TABLE_NAME_LENGTH}
        value={typed}
        onChange={setTyped}
        onFocus={event => event.target.select()}
      />
      <div className="foot">
        <SignButton sign="ok" label={t('common.save')} disabled={isBusy} />
        <SignButton sign="close" label={t('common.cancel')} onClick={onCancel} />
        {onDelete && (
          <SignButton sign="trash" look="danger" label={t('common.delete')} disabled={isBusy} onClick={onDelete} />
        )}
      </div>
    </form>
  )
}

function TableName({ name, isCustom = false }: { name: string; isCustom?: boolean }) {
  return <b className={isCustom || name.length > SHORT_NAME_LENGTH ? 'long' : undefined}>{name}</b>
}

const SIGNS = { edit: '✎', ok: '✓', close: '✕', trash: '🗑' }

interface SignButtonProps {
  sign: keyof typeof SIGNS
  label: string
  look?: 'quiet' | 'danger'
  disabled?: boolean
  /** Without it the button submits its form. */
  onClick?: () => void
}

function SignButton({ sign, label, look, disabled, onClick }: SignButtonProps) {
  return (
    <button
      type={onClick ? 'button' : 'submit'}
      className={`btn icon small ${look ?? ''}`}
      title={label}
      aria-label={label}
      disabled={disabled}
      onClick={onClick}
    >
      <span className={`sign ${sign}`}>{SIGNS[sign]}</span>
    </button>
  )
}
