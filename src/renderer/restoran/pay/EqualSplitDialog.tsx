import { type FormEvent, useEffect, useRef, useState } from 'react'
import type { TabPaymentType } from '../../../shared/api/restoran'
import { MAX_EQUAL_SPLIT_PEOPLE, MIN_EQUAL_SPLIT_PEOPLE } from '../../../shared/api/restoran/tabMoney'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { WholeNumberField } from '../../kit/fields'
import { Select } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import { StatusBadge } from '../../kit/StatusBadge'
import { useAction } from '../../kit/useAction'
import { DIRECT_PAYMENT_OPTIONS } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { useLateFailure } from '../dialogs/useDialogForm'
import { useEditor } from '../tab/editor'
import { AmountDue } from '../tab/TabSums'
import { CashAccountSelect, useCashAccounts } from './paymentWay'
import { type PayDialogProps, usePayment } from './usePayment'
import { type Share, sumOfShares, useShares } from './useShares'

/** Proposes equal shares of what remains; each share that is taken is a deposit. */
export function EqualSplitDialog({ seenKurus }: PayDialogProps) {
  const t = useT()
  const { tab, reload, closeDialog } = useEditor()
  const payment = usePayment(seenKurus)
  const cashAccount = useCashAccounts()
  const action = useAction()
  const { watch } = useLateFailure()
  const { shares, isReslicing, wereResliced, start, update } = useShares(tab, action)
  const [people, setPeople] = useState(String(MIN_EQUAL_SPLIT_PEOPLE))

  const calculate = (event: FormEvent) => {
    event.preventDefault()
    void action.run(async () => {
      const count = Number(people)
      if (count < MIN_EQUAL_SPLIT_PEOPLE || count > MAX_EQUAL_SPLIT_PEOPLE)
        throw new Error(t('restoran.tab_payment_people_range'))
      const split = await api.restoran.payments.equalSplit(tab.id, count)
      start(split.slices)
      if (split.remaining_kurus !== tab.remaining_kurus) reload()
    }, 'restoran.action_error')
  }

  const take = ({ id, amountKurus, type }: Share) =>
    action.run(async () => {
      await watch(
        payment.deposit({
          amount_kurus: amountKurus,
          payment_type: type,
          cash_account_id: cashAccount.id ?? undefined,
        }),
      )
      update(id, { isTaken: true })
    }, 'restoran.action_error')

  // The keyboard goes on at the next share's payment type, not at its button: a second Enter must take nothing.
  const body = useRef<HTMLDivElement>(null)
  const takenCount = shares.filter(share => share.isTaken).length
  useEffect(() => {
    if (takenCount > 0) body.current!.querySelector<HTMLElement>('.shares select, .foot > button')!.focus()
  }, [takenCount])

  const isOwing = tab.remaining_kurus > 0
  const isLocked = action.isBusy || isReslicing || !isOwing
  const isUsedUp = shares.length > 0 && takenCount === shares.length
  const { warning, error } = payment.messages(action.error)
  return (
    <Dialog title={t('restoran.equal_split_title', { table: tab.table_no })} onClose={closeDialog} isHigh>
      <div ref={body} className="tender">
        <MessageLine error={cashAccount.error} warning={warning} />
        <div className="sums">
          <AmountDue label={t('restoran.payments_remaining')} kurus={tab.remaining_kurus} />
        </div>
        <p className="hint">{t('restoran.equal_split_hint')}</p>
        <form className="bar labels people" noValidate onSubmit={calculate}>
          <WholeNumberField
            label={t('restoran.people_count')}
            value={people}
            onChange={text => setPeople(text.replace(/\D/g, ''))}
          />
          <button type="submit" className="btn" disabled={isLocked}>
            {t('restoran.tab_payment_calculate')}
          </button>
          <CashAccountSelect choice={cashAccount} />
        </form>
        {shares.length > 0 && (
          <>
            <ul className="shares">
              {shares.map((share, index) => (
                <ShareRow
                  key={share.id}
                  share={share}
                  place={{ index: index + 1, total: shares.length }}
                  isLocked={isLocked}
                  onType={type => update(share.id, { type })}
                  onTake={() => take(share)}
                />
              ))}
            </ul>
            <p>{t('restoran.tab_payment_slice_total', { amount: formatCurrency(sumOfShares(shares)) })}</p>
          </>
        )}
        <div className="foot">
          {isOwing && wereResliced && (
            <p className="msg info" role="status">
              {t('restoran.tab_payment_slices_stale')}
            </p>
          )}
          {isOwing && isUsedUp && (
            <MessageLine
              warning={t('restoran.tab_payment_resplit', { remaining: formatCurrency(tab.remaining_kurus) })}
            />
          )}
          <MessageLine error={error} message={isOwing ? '' : t('restoran.tab_payment_all_taken')} />
          <button type="button" className={isOwing ? 'btn' : 'btn primary'} onClick={closeDialog}>
            {t('restoran.kitchen_close')}
          </button>
        </div>
      </div>
    </Dialog>
  )
}

interface ShareRowProps {
  share: Share
  place: { index: number; total: number }
  isLocked: boolean
  onType: (type: TabPaymentType) => void
  onTake: () => void
}

function ShareRow({ share, place, isLocked, onType, onTake }: ShareRowProps) {
  const t = useT()
  return (
    <li>
      <div>
        <p className="hint">{t('restoran.slice_label', place)}</p>
        {t('restoran.slice_amount')}: <b>{formatCurrency(share.amountKurus)}</b>
      </div>
      {share.isTaken ? (
        <StatusBadge tone="success">{t('restoran.slice_done')}</StatusBadge>
      ) : (
        <>
          <Select
            aria-label={`${t('restoran.payment_type')} ${place.index}`}
            options={DIRECT_PAYMENT_OPTIONS}
            value={share.type}
            onChange={onType}
          />
          <button type="button" className="btn" disabled={isLocked} onClick={onTake}>
            {t('restoran.slice_take')}
          </button>
        </>
      )}
    </li>
  )
}
