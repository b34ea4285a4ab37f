/*
 * Stacks three cards: the kitchen server's own form, then the waiter and shop roles. Both roles
 * use the same card and differ in the requests they hand it; the shop also passes a function that
 * draws its account picker from the card's settings, save and busy state.
 */
import './lan.css'
import type { ShopSettings } from '../../shared/api/lan'
import { api } from '../api'
import { useT } from '../i18n'
import { SelectField } from '../kit/fields'
import { useRequest } from '../kit/useRequest'
import { recordOption } from '../utils/labels'
import { KitchenScreenSettings } from './KitchenScreenSettings'
import { RoleCard, type RoleControls } from './RoleCard'

/** The restaurant's tab for the devices on the shop's network. */
export function LanSettings() {
  return (
    <div className="stack lan-cards">
      <KitchenScreenSettings />
      <WaiterAccessSettings />
      <ShopRegisterSettings />
    </div>
  )
}

function WaiterAccessSettings() {
  return <RoleCard name="waiter" requests={api.lan.waiter} />
}

function ShopRegisterSettings() {
  return (
    <RoleCard name="shop" requests={api.lan.shop}>
      {controls => <CashAccountPicker {...controls} />}
    </RoleCard>
  )
}

function CashAccountPicker({ settings, save, isBusy }: RoleControls<ShopSettings>) {
  const t = useT()
  const { data: accounts = [] } = useRequest(api.kasa.accounts.list, [], 'restoran.shop_load_error')
  // False while the accounts are loading, when none is chosen (null), and when the stored one is
  // no longer listed. The picker then shows the default entry, but the stored id stays until the
  // user chooses something.
  const isOffered = accounts.some(({ id }) => id === settings.cash_account_id)
  return (
    <SelectField
      label={t('restoran.shop_cash_account')}
      hint={t('restoran.shop_cash_account_hint')}
      emptyLabel={t('restoran.shop_cash_account_default')}
      options={accounts.map(recordOption)}
      value={isOffered ? String(settings.cash_account_id) : ''}
      onChange={id => save({ cash_account_id: id ? Number(id) : null })}
      disabled={isBusy}
    />
  )
}
