import { type FormEvent, useEffect } from 'react'
import type { CariTransactionType, SettlementSide } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { positiveAmountError } from '../kit/checks'
import { Form } from '../kit/Form'
import { DateField, MoneyField, SelectField, TextField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useEntryForm } from '../kit/useEntryForm'
import { useRequest } from '../kit/useRequest'
import { shortlyBefore } from '../utils/dates'
import { optionList } from '../utils/labels'
import { getCurrencySymbol } from '../utils/money'
import { OpenItems } from './OpenItems'
import { emptyCariTransactionForm, settledSide, toTransactionInput } from './transactionFormState'

/** The opening balance belongs to the account's own form. */
const TYPE_OPTIONS = optionList<CariTransactionType>([
  ['debt', 'cari_transaction_type.debt'],
  ['credit', 'cari_transaction_type.credit'],
  ['collection', 'cari_transaction_type.collection'],
  ['payment', 'cari_transaction_type.payment'],
  ['adjustment', 'cari_transaction_type.adjustment'],
])

interface TransactionFormProps {
  accountId: number
  /** Grows with every change of the account's movements. */
  changeCount: number
  isJustAdded: boolean
  /** At every press of the button, whatever comes of it. */
  onAttempt: () => void
  onAdded: () => void
}

/** Adds a movement to an account; a collection or payment may name the open items that it closes. */
export function TransactionForm({ accountId, changeCount, isJustAdded, onAttempt, onAdded }: TransactionFormProps) {
  const t = useT()
  const form = useEntryForm({
    start: emptyCariTransactionForm,
    amount: 'amount',
    check: values => ({ amount: positiveAmountError(values.amount) }),
    save: values => {
      const chosenItems = openItems?.filter(({ id }) => values.items.includes(id)) ?? []
      return api.cari.createTransaction(toTransactionInput(accountId, values, chosenItems))
    },
    onSaved: onAdded,
    failureText: 'cari.transaction_add_error',
  })

  const side = settledSide(form.values.transaction_type)
  const answer = useRequest(loadOpenItems, side ? [accountId, side, changeCount] : null, 'cari.detail_load_error')
  // After a change of the type, the items on hand belong to the other side until the new ones arrive.
  const openItems = answer.data?.side === side ? answer.data?.items : undefined

  const { kindField, amountField } = form
  useEffect(() => amountField.current!.focus({ preventScroll: true }), [amountField])

  const submit = (event: FormEvent<HTMLFormElement>) => {
    onAttempt()
    form.submit(event)
  }

  return (
    <Block title={t('cari.transaction_add')}>
      <Form
        form={{ ...form, submit }}
        submitLabel={t('cari.transaction_add')}
        buttons={
          <>
            {side && <p className="hint">{t('cari.transaction_money_hint')}</p>}
            <MessageLine message={isJustAdded && !form.error ? t('cari.transaction_added') : ''} />
          </>
        }
      >
        <SelectField
          {...form.field('transaction_type')}
          ref={kindField}
          label={t('cari.transaction_type')}
          options={TYPE_OPTIONS}
        />
        <MoneyField
          {...form.field('amount')}
          ref={amountField}
          label={t('common.amount_currency', { symbol: getCurrencySymbol() })}
        />
        <DateField {...form.field('transaction_date')} label={t('cari.transaction_date')} />
        <DateField
          {...form.field('due_date')}
          since={shortlyBefore(form.values.transaction_date)}
          label={`${t('cari.transaction_due_date')} ${t('cari.transaction_due_optional')}`}
        />
        <TextField {...form.field('description')} label={t('common.description')} isWide />
        {side && (
          <OpenItems
            items={openItems}
            error={answer.error}
            ticked={form.values.items}
            onTick={form.field('items').onChange}
          />
        )}
      </Form>
    </Block>
  )
}

/** Says whose items these are. The count isn't sent: a new one asks again. */
async function loadOpenItems(accountId: number, side: SettlementSide, _changeCount: number) {
  return { side, items: await api.cari.listOpenItems(accountId, side) }
}
