import type { CashAccount, CashListRow } from '../../shared/api/kasa'
import { useT } from '../i18n'
import { CariField } from '../kit/CariField'
import { DateField, MoneyField, SearchSelectField, SelectField, TextField } from '../kit/fields'
import { TourField } from '../kit/TourField'
import type { FieldBinding, FormState } from '../kit/useForm'
import {
  CASH_TYPE_OPTIONS,
  cashCategoryChoices,
  PAYMENT_OPTIONS_WITHOUT_CHEQUE,
  PAYMENT_TYPE_OPTIONS,
  recordOption,
  withStoredOption,
} from '../utils/labels'
import { getCurrencySymbol } from '../utils/money'
import { AirlineTicketFields, CardPaymentFields, CheckFields, TransferSenderFields } from './KasaFormFields'
import { cashAccountOf, type KasaFormValues } from './kasaFormState'
import { usePropertyOptions } from './usePropertyOptions'

interface KasaEntryFieldsProps {
  field: FormState<KasaFormValues>['field']
  values: KasaFormValues
  cashAccounts: readonly CashAccount[]
  /** The entry as it is in the books; absent for a new one. */
  stored?: CashListRow
  /** Something to know about the chosen payment. */
  notice?: string
}

/** What new and stored entries have in common. */
export function KasaEntryFields({ field, values, cashAccounts, stored, notice }: KasaEntryFieldsProps) {
  const t = useT()
  const activeAccounts = cashAccounts.filter(account => account.is_active)
  const storedAccount = cashAccounts.find(account => account.id === stored?.cash_account_id)
  const isCheckOffered = !stored || stored.payment_type === 'cek'
  return (
    <>
      <SelectField
        {...field('transaction_type')}
        label={t('kasa.transaction_type')}
        options={CASH_TYPE_OPTIONS}
        required
      />
      {activeAccounts.length > 1 && (
        <SelectField
          {...field('cash_account_id')}
          value={cashAccountOf(values, activeAccounts, stored)}
          label={t('kasa.account')}
          options={withStoredOption(activeAccounts.map(recordOption), storedAccount && recordOption(storedAccount))}
          emptyLabel={t('common.select')}
          required
        />
      )}
      <MoneyField
        {...field('amount')}
        label={t('common.amount_currency', { symbol: getCurrencySymbol() })}
        required
        data-autofocus
      />
      <DateField {...field('transaction_date')} label={t('common.date')} required />
      <SelectField
        {...field('category')}
        label={t('common.category')}
        options={cashCategoryChoices(stored?.category)}
        emptyLabel={t('common.select')}
      />
      <SelectField
        {...field('payment_type')}
        label={t(stored ? 'kasa.payment_type_edit' : 'kasa.payment_type')}
        options={isCheckOffered ? PAYMENT_TYPE_OPTIONS : PAYMENT_OPTIONS_WITHOUT_CHEQUE}
      />
      {notice && (
        <p className="msg info" role="status">
          {notice}
        </p>
      )}
      <TextField {...field('description')} label={t('common.description')} isWide />
      {values.category === 'airline_revenue' && <AirlineTicketFields field={field} />}
      {values.payment_type === 'transfer' && <TransferSenderFields field={field} />}
      {values.payment_type === 'card' && <CardPaymentFields field={field} />}
      {values.payment_type === 'cek' && !stored && <CheckFields field={field} date={values.transaction_date} />}
      <CariField
        {...field('cari_account_id')}
        label={t('kasa.cari_optional')}
        stored={stored && { id: stored.related_cari_account_id, name: stored.cari_account_name }}
        hint={t(stored ? 'kasa.cari_hint_edit' : 'kasa.cari_hint')}
      />
      <TourField {...field('tour_id')} label={t('kasa.org_optional')} stored={stored} />
      <PropertyField {...field('property_id')} isCheque={values.payment_type === 'cek'} stored={stored} />
    </>
  )
}

type PropertyFieldProps = FieldBinding<string> & { isCheque: boolean; stored?: CashListRow }

/** A cheque waits in the cheque register, which knows no properties. */
function PropertyField({ isCheque, stored, ...field }: PropertyFieldProps) {
  const t = useT()
  const { options, isLoading } = usePropertyOptions()
  const own = stored?.property_id
    ? recordOption({ id: stored.property_id, name: stored.property_title ?? '' })
    : undefined
  return (
    <SearchSelectField
      {...field}
      {...(isCheque && { value: '', disabled: true, hint: t('kasa.property_cek_disabled') })}
      label={t('kasa.property_optional')}
      options={withStoredOption(options, own)}
      isLoading={isLoading}
      emptyLabel={t('common.select')}
    />
  )
}
