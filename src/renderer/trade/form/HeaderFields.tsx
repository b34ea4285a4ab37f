import type { CashAccount } from '../../../shared/api/kasa'
import type { DocumentDetail } from '../../../shared/api/trade'
import { type TextKey, useT } from '../../i18n'
import { CheckFields } from '../../kasa/KasaFormFields'
import { CariField } from '../../kit/CariField'
import { DateField, SelectField, TextField } from '../../kit/fields'
import type { FormState } from '../../kit/useForm'
import { isMatchingCashAccountMissing, missingCashAccountNotice } from '../../utils/cashAccountSuggest'
import { type Option, recordOption } from '../../utils/labels'
import type { OrderKind } from '../kinds'
import { cashAccountOf, entersCashBook, isCheckLocked, type OrderValues } from './orderFormState'

/** What a new and a stored document call differently. */
export interface Wording {
  paymentType: TextKey
  paymentOptions: readonly Option[]
  account: TextKey
  /** The choice that leaves the cash account to the core. */
  noCashAccount: TextKey
  /** What saving will post, by where the money goes. */
  info: Record<'cash' | 'cari' | 'cek', TextKey>
}

interface HeaderFieldsProps {
  kind: OrderKind
  form: FormState<OrderValues>
  wording: Wording
  stored: DocumentDetail | undefined
  cashAccounts: readonly CashAccount[]
}

export function HeaderFields({ kind, form, wording, stored, cashAccounts }: HeaderFieldsProps) {
  const t = useT()
  const { values } = form
  const { payment_type: paymentType } = values
  const isLocked = isCheckLocked(stored)
  const lockable = <Name extends keyof OrderValues>(name: Name) => ({
    ...form.field(name),
    disabled: form.isBusy || isLocked,
  })
  const info = wording.info[paymentType === 'cari' || paymentType === 'cek' ? paymentType : 'cash']
  const isAccountMissing =
    values.cash_account_id === null && isMatchingCashAccountMissing(cashAccounts, paymentType, kind.direction)

  return (
    <>
      <div className="form">
        <DateField {...form.field('date')} label={t('common.date')} required />
        <SelectField
          {...lockable('payment_type')}
          label={t(wording.paymentType)}
          options={wording.paymentOptions}
          required
        />
        <CariField
          {...lockable('cari_account_id')}
          label={t(wording.account)}
          required={paymentType === 'cari'}
          stored={stored && { id: stored.cari_account_id, name: stored.cari_account_name }}
        />
        {entersCashBook(paymentType) && cashAccounts.length > 1 && (
          <SelectField
            {...form.field('cash_account_id')}
            value={cashAccountOf(values, kind, cashAccounts)}
            label={t(`${kind.name}.payment_account`)}
            options={cashAccounts.map(recordOption)}
            emptyLabel={t(wording.noCashAccount)}
            isWide={stored !== undefined}
          />
        )}
        <TextField {...form.field('description')} label={t('common.description')} />
        {paymentType === 'cek' && <CheckFields field={lockable} date={values.date} />}
      </div>
      <p className="hint">{t(isLocked ? 'components.order_edit_check_locked' : info)}</p>
      {isAccountMissing && (
        <p className="msg warning" role="status">
          {missingCashAccountNotice(paymentType)}
        </p>
      )}
    </>
  )
}
