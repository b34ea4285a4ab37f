import { type ReactNode, useLayoutEffect, useRef } from 'react'
import type { UnpaidRent } from '../../../shared/api/emlak'
import { useT } from '../../i18n'
import { useFocusAfter } from '../../kit/focus'
import { StatusBadge } from '../../kit/StatusBadge'
import { formatDate } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'
import { shortened } from '../emlakLabels'

const ADDRESS_LENGTH = 40

interface RentRowProps {
  rent: UnpaidRent
  /** Nothing can be collected just now. */
  isLocked: boolean
  onOpen: () => void
  onCollectPart: () => void
  onCollectAll: () => void
  /** The form for a part of the rent, while it is open under this row. */
  form: ReactNode
}

export function RentRow({ rent, isLocked, onOpen, onCollectPart, onCollectAll, form }: RentRowProps) {
  const t = useT()
  const row = useRef<HTMLLIElement>(null)
  const partButton = useFocusAfter(Boolean(form))
  useLayoutEffect(() => () => passFocusOn(row.current), [])

  const details = [
    rent.tenant_name,
    rent.lease_end_date && t('emlak.kira_lease_end', { date: formatDate(rent.lease_end_date) }),
    t('emlak.rent_per_month', { amount: formatCurrency(rent.rent_amount_kurus) }),
    rent.paid_kurus > 0 &&
      t('emlak.kira_paid_info', {
        paid: formatCurrency(rent.paid_kurus),
        remaining: formatCurrency(rent.remaining_kurus),
      }),
    shortened(rent.address, ADDRESS_LENGTH, '…'),
  ]
  return (
    <li ref={row}>
      <b>{rent.title}</b>
      <p>
        {rent.rent_day ? (
          t('emlak.kira_rent_day_info', { day: rent.rent_day })
        ) : (
          <StatusBadge tone="warning">{t('emlak.kira_day_missing')}</StatusBadge>
        )}
        {` · ${details.filter(Boolean).join(' · ')}`}
      </p>
      <div className="bar">
        <button type="button" className="btn small quiet" onClick={onOpen}>
          {t('common.detail')}
        </button>
        <button ref={partButton} type="button" className="btn small" disabled={isLocked} onClick={onCollectPart}>
          {t('emlak.kira_btn_partial')}
        </button>
        {/* Not `disabled`: the focus comes back here from the question while the rent is being booked. */}
        <button
          type="button"
          className="btn small primary"
          aria-disabled={isLocked}
          onClick={isLocked ? undefined : onCollectAll}
        >
          {t('emlak.kira_btn_record')}
        </button>
      </div>
      {form && <div className="box">{form}</div>}
    </li>
  )
}

/**
 * A collected row leaves the list. Whoever works down it by keyboard goes on at the next one, in whichever group, and
 * after the last one at the month.
 */
function passFocusOn(leaving: HTMLLIElement | null): void {
  if (!leaving?.contains(document.activeElement)) return
  const rows = [...document.querySelectorAll('.estate-rents > li')]
  const place = rows.indexOf(leaving)
  const neighbour = rows[place + 1] ?? rows[place - 1]
  const next = neighbour?.querySelector('.primary') ?? document.querySelector('main input')
  ;(next as HTMLElement | null)?.focus()
}
