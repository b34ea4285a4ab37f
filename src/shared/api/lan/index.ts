import { request, secretRequest } from '../contract'
import { isPlainObject } from '../rules'

export const DEFAULT_PORT = 3939
export const MIN_PORT = 1024
export const MAX_PORT = 65535

/** A role's switch and its PIN, which is empty until one is set. */
export interface RoleSettings {
  enabled: boolean
  pin: string
}
export interface KitchenSettings extends RoleSettings {
  port: number
  /** The stored PIN is shorter than a new one may be. */
  weak_pin: boolean
}
export type WaiterSettings = RoleSettings
export interface ShopSettings extends RoleSettings {
  /** Without one, the cash book decides where the till's money goes. */
  cash_account_id: number | null
}

export type KitchenSettingsInput = Partial<RoleSettings & { port: number }>
export type WaiterSettingsInput = Partial<RoleSettings & { regenerate: boolean }>
export type ShopSettingsInput = Partial<ShopSettings & { regenerate: boolean }>

export interface KitchenServerStatus {
  running: boolean
  port: number | null
  /** Kitchen displays only. */
  clients: number
  /** The code of the last start, if it failed. */
  error: string | null
}

export interface SettingsSaveAnswer<Settings> {
  settings: Settings
  status: KitchenServerStatus
}

export interface LanAddress {
  /** Of the network interface. */
  name: string
  ip: string
  url: string
}

function roleRequests<Settings, Input extends object>(role: string) {
  return {
    getSettings: request<() => Settings>(`lan:${role}:getSettings`),
    setSettings: secretRequest<(data: Input) => SettingsSaveAnswer<Settings>>(`lan:${role}:setSettings`, isPlainObject),
    listAddresses: request<() => LanAddress[]>(`lan:${role}:listAddresses`),
  }
}

export const lan = {
  status: request<() => KitchenServerStatus>('lan:status'),
  start: request<() => KitchenServerStatus>('lan:start'),
  stop: request<() => KitchenServerStatus>('lan:stop'),
  kitchen: roleRequests<KitchenSettings, KitchenSettingsInput>('kitchen'),
  waiter: roleRequests<WaiterSettings, WaiterSettingsInput>('waiter'),
  shop: roleRequests<ShopSettings, ShopSettingsInput>('shop'),
}
