import type { DealStatus, ListingType } from '../../../shared/api/emlak'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { CheckField, MoneyField, SelectField, TextField, WholeNumberField } from '../../kit/fields'
import { HelpTip } from '../../kit/HelpTip'
import { getCurrencySymbol } from '../../utils/money'
import { DEAL_STATUS_OPTIONS, LISTING_TYPE_OPTIONS, PROPERTY_TYPE_OPTIONS } from '../emlakLabels'
import type { PropertyFormPart } from './propertyFormState'

export const PHONE_PLACEHOLDER = '05XX XXX XX XX'

const OUT_OF_REACH: Record<ListingType, DealStatus> = { kiralik: 'satildi', satilik: 'kiralandi' }

export function GeneralFields({ form, isListingFixed }: PropertyFormPart & { isListingFixed: boolean }) {
  const t = useT()
  const { field, values } = form
  const statuses = DEAL_STATUS_OPTIONS.filter(
    ({ value }) => value !== OUT_OF_REACH[values.status] || value === values.transaction_status,
  )
  const priceLabel = values.status === 'satilik' ? 'emlak.field_sale_price' : 'emlak.field_list_price'
  return (
    <Block title={t('emlak.section_general')}>
      <div className="form">
        <TextField
          {...field('title')}
          label={t('emlak.field_title')}
          placeholder={t('emlak.field_title_placeholder')}
          required
          isWide
          autoFocus
        />
        <SelectField
          {...field('property_type')}
          label={t('emlak.field_property_type')}
          options={PROPERTY_TYPE_OPTIONS}
        />
        <SelectField
          {...field('status')}
          label={t('emlak.field_listing_type')}
          options={LISTING_TYPE_OPTIONS}
          disabled={form.isBusy || isListingFixed}
        />
        <SelectField {...field('transaction_status')} label={t('emlak.field_transaction_status')} options={statuses} />
        <MoneyField {...field('price_kurus_str')} label={t(priceLabel, { symbol: getCurrencySymbol() })} />
        <fieldset className="estate-shared">
          <legend>
            {t('emlak.field_shared')}
            <HelpTip text={t('emlak.field_shared_hint')} />
          </legend>
          <CheckField {...field('is_shared')} label={t('emlak.field_shared_check')} />
        </fieldset>
        {values.is_shared && (
          <div className="columns wide">
            <TextField {...field('partner_name')} label={t('emlak.field_partner_name')} />
            <TextField
              {...field('partner_phone')}
              label={t('emlak.field_partner_phone')}
              placeholder={PHONE_PLACEHOLDER}
            />
          </div>
        )}
      </div>
    </Block>
  )
}

export function LocationFields({ form: { field } }: PropertyFormPart) {
  const t = useT()
  return (
    <Block title={t('emlak.section_location')}>
      <div className="form">
        <TextField
          {...field('address')}
          label={t('common.address')}
          placeholder={t('emlak.field_address_placeholder')}
          isWide
        />
        <div className="estate-links wide">
          <TextField
            {...field('google_maps_url')}
            label={t('emlak.field_maps_link')}
            placeholder="https://maps.app.goo.gl/…"
          />
          <TextField
            {...field('listing_url')}
            label={t('emlak.field_listing_link')}
            placeholder={t('emlak.field_listing_link_placeholder')}
          />
        </div>
        <WholeNumberField {...field('room_count')} label={t('emlak.field_room_count')} placeholder="3" />
        <WholeNumberField {...field('area_m2')} label={t('emlak.field_area')} placeholder="120" />
        <WholeNumberField {...field('floor')} label={t('emlak.field_floor')} placeholder="4" />
      </div>
    </Block>
  )
}
