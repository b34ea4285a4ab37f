import { randomInt } from 'node:crypto'
import {
  DEFAULT_PORT,
  type KitchenSettings,
  type KitchenSettingsInput,
  MAX_PORT,
  MIN_PORT,
  type RoleSettings,
  type ShopSettings,
  type ShopSettingsInput,
  type WaiterSettings,
  type WaiterSettingsInput,
} from '../../../shared/api/lan'
import { MAX_PIN_LENGTH, type RoleName } from '../../../shared/api/lan/protocol'
import { inTransaction } from '../../database/db'
import { type TextKey, t } from '../../i18n'
import { positiveWholeNumber } from '../../utils/fields'
import { getCashAccountById } from '../kasa/cashAccountService'
import { getSettingIfReadable, setSetting } from '../settings/settingsStore'
import { CodedRefusal } from './refusal'

/** The switches and PINs of the three roles. No two roles that are on share a PIN, or one could act as the other. */

const MIN_PIN_LENGTH = 6
const PIN_PATTERN = new RegExp(`^[0-9]{${MIN_PIN_LENGTH},${MAX_PIN_LENGTH}}$`)

const ROLE_KEYS: Record<RoleName, Record<keyof RoleSettings, string>> = {
  kitchen: { enabled: 'kitchen_server_enabled', pin: 'kitchen_pin' },
  waiter: { enabled: 'kitchen_waiter_enabled', pin: 'kitchen_waiter_pin' },
  shop: { enabled: 'kitchen_shop_enabled', pin: 'kitchen_shop_pin' },
}
const PORT_KEY = 'kitchen_server_port'
const CASH_ACCOUNT_KEY = 'kitchen_shop_cash_account_id'

const REFUSALS = {
  KITCHEN_PORT_INVALID: 'restoran.kitchen_screen_port_invalid',
  KITCHEN_PIN_INVALID: 'restoran.kitchen_screen_pin_invalid',
  KITCHEN_PIN_SAME_AS_WAITER: 'restoran.waiter_pin_same_as_kitchen',
  KITCHEN_PIN_SAME_AS_SHOP: 'restoran.shop_pin_conflict',
  WAITER_PIN_INVALID: 'restoran.kitchen_screen_pin_invalid',
  WAITER_PIN_SAME_AS_KITCHEN: 'restoran.waiter_pin_same_as_kitchen',
  WAITER_PIN_SAME_AS_SHOP: 'restoran.shop_pin_conflict',
  SHOP_PIN_INVALID: 'restoran.kitchen_screen_pin_invalid',
  SHOP_PIN_CONFLICT: 'restoran.shop_pin_conflict',
  SHOP_CASH_ACCOUNT_INVALID: 'restoran.shop_cash_account_invalid',
} satisfies Record<string, TextKey>
type RefusalCode = keyof typeof REFUSALS

export function getKitchenSettings(): KitchenSettings {
  const role = readRole('kitchen')
  return { ...role, port: portOf(getSettingIfReadable(PORT_KEY)) ?? DEFAULT_PORT, weak_pin: isWeakPin(role.pin) }
}

export function setKitchenSettings(data: KitchenSettingsInput): KitchenSettings {
  return inTransaction(() => {
    const port =
      data.port === undefined ? getKitchenSettings().port : (portOf(data.port) ?? refuse('KITCHEN_PORT_INVALID'))
    const { enabled, pin } = changedRole('kitchen', data, 'KITCHEN_PIN_INVALID')
    if (data.pin !== undefined) {
      if (pin === getWaiterPin()) refuse('KITCHEN_PIN_SAME_AS_WAITER')
      if (pin === getShopPin()) refuse('KITCHEN_PIN_SAME_AS_SHOP')
    }
    writeRole('kitchen', { enabled, pin: enabled && !pin ? generatePin(storedPins('waiter', 'shop')) : pin })
    setSetting(PORT_KEY, String(port))
    return getKitchenSettings()
  })
}

export function getWaiterSettings(): WaiterSettings {
  return readRole('waiter')
}

export function setWaiterSettings(data: WaiterSettingsInput): WaiterSettings {
  return inTransaction(() => {
    let { enabled, pin } = changedRole('waiter', data, 'WAITER_PIN_INVALID')
    if (data.regenerate === true || (enabled && !pin)) pin = generatePin(storedPins('kitchen', 'shop'))
    if (enabled || data.pin !== undefined) {
      if (pin === readRole('kitchen').pin) refuse('WAITER_PIN_SAME_AS_KITCHEN')
      if (pin === getShopPin()) refuse('WAITER_PIN_SAME_AS_SHOP')
    }
    writeRole('waiter', { enabled, pin })
    return getWaiterSettings()
  })
}

export function getShopSettings(): ShopSettings {
  return { ...readRole('shop'), cash_account_id: positiveWholeNumber(getSettingIfReadable(CASH_ACCOUNT_KEY)) }
}

export function setShopSettings(data: ShopSettingsInput): ShopSettings {
  return inTransaction(() => {
    const takenPins = storedPins('kitchen', 'waiter')
    let { enabled, pin } = changedRole('shop', data, 'SHOP_PIN_INVALID')
    const keepsTakenPin = data.pin === undefined && takenPins.includes(pin)
    if (data.regenerate === true || (enabled && !pin) || keepsTakenPin) pin = generatePin(takenPins)
    if (takenPins.includes(pin)) refuse('SHOP_PIN_CONFLICT')
    const cashAccountId =
      data.cash_account_id === undefined ? getShopSettings().cash_account_id : checkCashAccount(data.cash_account_id)
    writeRole('shop', { enabled, pin })
    setSetting(CASH_ACCOUNT_KEY, String(cashAccountId ?? ''))
    return getShopSettings()
  })
}

/** Null closes the role. */
export const getWaiterPin = (): string | null => pinInForce('waiter')
export const getShopPin = (): string | null => pinInForce('shop')

/** Older versions took shorter PINs, and those still work. */
function isWeakPin(pin: string): boolean {
  return pin.length > 0 && pin.length < MIN_PIN_LENGTH
}

function readRole(role: RoleName): RoleSettings {
  const keys = ROLE_KEYS[role]
  return { enabled: getSettingIfReadable(keys.enabled) === 'true', pin: getSettingIfReadable(keys.pin) ?? '' }
}

function writeRole(role: RoleName, { enabled, pin }: RoleSettings): void {
  setSetting(ROLE_KEYS[role].enabled, String(enabled))
  if (pin) setSetting(ROLE_KEYS[role].pin, pin)
}

/** The stored settings with what was given in their place. */
function changedRole(role: RoleName, data: Partial<RoleSettings>, invalidPin: RefusalCode): RoleSettings {
  const stored = readRole(role)
  return {
    enabled: data.enabled === undefined ? stored.enabled : data.enabled === true,
    pin: data.pin === undefined ? stored.pin : (pinOf(data.pin) ?? refuse(invalidPin)),
  }
}

function pinInForce(role: RoleName): string | null {
  const { enabled, pin } = readRole(role)
  return enabled && pin ? pin : null
}

function storedPins(...roles: RoleName[]): string[] {
  return roles.map(role => readRole(role).pin).filter(Boolean)
}

function generatePin(takenPins: readonly string[]): string {
  const pin = String(randomInt(10 ** MIN_PIN_LENGTH)).padStart(MIN_PIN_LENGTH, '0')
  return takenPins.includes(pin) ? generatePin(takenPins) : pin
}

function pinOf(value: unknown): string | null {
  const pin = typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
  return PIN_PATTERN.test(pin) ? pin : null
}

function portOf(value: unknown): number | null {
  const port = positiveWholeNumber(value)
  return port && port >= MIN_PORT && port <= MAX_PORT ? port : null
}

function checkCashAccount(value: unknown): number | null {
  if (value === null || value === '') return null
  const id = positiveWholeNumber(value)
  return id && getCashAccountById(id)?.is_active ? id : refuse('SHOP_CASH_ACCOUNT_INVALID')
}

function refuse(code: RefusalCode): never {
  throw new CodedRefusal(code, t(REFUSALS[code]))
}
