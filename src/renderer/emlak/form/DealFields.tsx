import type { ReactNode } from 'react'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { CariField } from '../../kit/CariField'
import { DateField, MoneyField, TextField, WholeNumberField } from '../../kit/fields'
import { daysFrom, todayStr } from '../../utils/dates'
import { getCurrencySymbol } from '../../utils/money'
import { PHONE_PLACEHOLDER } from './ListingFields'
import type { PropertyFormPart } from './propertyFormState'

const PARTIES = {
  tenant: { listing: 'kiralik', closed: 'kiralandi', title: 'emlak.section_tenant' },
  buyer: { listing: 'satilik', closed: 'satildi', title: 'emlak.section_sale' },
} as const

export function TenantFields({ form, stored }: PropertyFormPart) {
  const t = useT()
  const { field, values } = form
  const isPresentTenant =
    stored?.tenant_name === values.tenant_name &&
    String(stored.tenant_cari_account_id ?? '') === values.tenant_cari_account_id
  const { lease_start_date: start } = values
  // The next tenant's lease begins today, unless another start is typed.
  const begin = isPresentTenant || start !== stored?.lease_start_date ? start : ''
  return (
    <PartyBlock party="tenant" form={form} stored={stored}>
      <WholeNumberField
        {...field('rent_day')}
        label={t('emlak.field_rent_day')}
        help={t('emlak.rent_day_soft_warning')}
        placeholder="5"
      />
      <MoneyField
        {...field('rent_amount_kurus_str')}
        label={t('emlak.field_rent_amount', { symbol: getCurrencySymbol() })}
      />
      <DateField
        {...field('lease_start_date')}
        // Signed up to three months ahead; the former tenant's start says nothing of it.
        since={isPresentTenant ? undefined : daysFrom(todayStr(), 92 - 364)}
        label={t('emlak.field_lease_start')}
      />
      <DateField
        {...field('lease_end_date')}
        since={daysFrom(begin || todayStr(), 1)}
        label={t('emlak.field_lease_end')}
        help={t('emlak.field_lease_hint')}
      />
    </PartyBlock>
  )
}

export function BuyerFields({ form, stored }: PropertyFormPart) {
  const t = useT()
  return (
    <PartyBlock party="buyer" form={form} stored={stored}>
      <MoneyField
        {...form.field('sale_price_str')}
        label={t('emlak.field_sale_price_actual', { symbol: getCurrencySymbol() })}
      />
      <DateField {...form.field('sale_date')} label={t('emlak.field_sale_date')} />
    </PartyBlock>
  )
}

interface PartyBlockProps extends PropertyFormPart {
  party: keyof typeof PARTIES
  /** The terms of the deal. */
  children: ReactNode
}

/** In the portfolio only the account shows. Choosing one opens the rest, and the picker keeps the focus. */
function PartyBlock({ party, form: { field, values }, stored, children }: PartyBlockProps) {
  const t = useT()
  const { listing, closed, title } = PARTIES[party]
  const isClosed = values.transaction_status === closed
  if (!isClosed && !(values.transaction_status === 'portfoy' && values.status === listing)) return null
  const account = field(`${party}_cari_account_id`)
  return (
    <Block title={t(title)}>
      <div className="form">
        <CariField
          {...account}
          label={t(`emlak.field_${party}_cari`)}
          help={t(isClosed ? `emlak.field_${party}_cari_hint` : `emlak.${party}_auto_hint`)}
          stored={stored && { id: stored[`${party}_cari_account_id`], name: stored[`${party}_cari_name`] }}
          addLabel={t('emlak.tenant_cari_new')}
          isWide
        />
        {isClosed && (
          <>
            {!account.value && (
              <TextField
                {...field(`${party}_name`)}
                label={t(`emlak.field_${party}_name`)}
                placeholder={t(`emlak.field_${party}_name_placeholder`)}
              />
            )}
            <TextField
              {...field(`${party}_phone`)}
              label={t(`emlak.field_${party}_phone`)}
              placeholder={PHONE_PLACEHOLDER}
              isWide={Boolean(account.value)}
            />
            {children}
          </>
        )}
      </div>
    </Block>
  )
}
