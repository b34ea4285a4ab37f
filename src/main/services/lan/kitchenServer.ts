import type {
  KitchenServerStatus,
  KitchenSettings,
  KitchenSettingsInput,
  SettingsSaveAnswer,
  ShopSettings,
  ShopSettingsInput,
  WaiterSettings,
  WaiterSettingsInput,
} from '../../../shared/api/lan'
import { log } from '../../utils/logService'
import { createKitchenServer, type KitchenServer } from './server/instance'
import {
  getKitchenSettings,
  getShopPin,
  getShopSettings,
  getWaiterPin,
  setKitchenSettings,
  setShopSettings,
  setWaiterSettings,
} from './settings'

export { listLanAddresses } from './server/addresses'

/**
 * The program's one LAN server: plain `node:http` on the core's thread, built for a network with a guest on it.
 * `server/listener` bounds the connections, `server/router` admits a request to the routes of its role, and a role's
 * routes are one line in `kitchenRoutes`. They call the same services as the desk but pass no `ipcHelper`: they check
 * what they are sent themselves, work while the desk is locked, and log nothing that a guest can cause.
 *
 * Its PINs are fixed while it runs, so new ones take a restart, which signs all out.
 */

interface StartOptions {
  host?: string
}

let current: KitchenServer | null = null
let lastError: string | null = null
let lastTurn: Promise<unknown> | null = null

export function getKitchenServerStatus(): KitchenServerStatus {
  return { running: false, port: null, clients: 0, ...current?.getStatus(), error: lastError }
}

/** Restarts a running one. A start that fails says so in the status. */
export function startKitchenServer(options?: StartOptions): Promise<KitchenServerStatus> {
  return inTurn(() => restart(options))
}

export function stopKitchenServer(): Promise<KitchenServerStatus> {
  return inTurn(stop)
}

export async function startKitchenServerIfEnabled(options?: StartOptions): Promise<KitchenServerStatus> {
  return getKitchenSettings().enabled ? startKitchenServer(options) : getKitchenServerStatus()
}

/** The desk's choice is stored, so that the program's next start follows it. */
export function switchKitchenServer({ enabled }: { enabled: boolean }): Promise<KitchenServerStatus> {
  setKitchenSettings({ enabled })
  return enabled ? startKitchenServer() : stopKitchenServer()
}

export function saveKitchenSettings(data: KitchenSettingsInput): Promise<SettingsSaveAnswer<KitchenSettings>> {
  const before = getKitchenSettings()
  const settings = setKitchenSettings(data)
  // The failure was that of the old port, and the card would blame the new one.
  if (settings.port !== before.port) lastError = null
  return answerSave(settings, { needsRestart: settings.enabled })
}

export function saveWaiterSettings(data: WaiterSettingsInput): Promise<SettingsSaveAnswer<WaiterSettings>> {
  return answerSave(setWaiterSettings(data), { needsRestart: true })
}

export function saveShopSettings(data: ShopSettingsInput): Promise<SettingsSaveAnswer<ShopSettings>> {
  const before = getShopSettings()
  const settings = setShopSettings(data)
  return answerSave(settings, { needsRestart: settings.enabled !== before.enabled || settings.pin !== before.pin })
}

/** Whether the server runs is asked in turn: in the middle of another restart it would seem stopped. */
async function answerSave<Settings>(settings: Settings, { needsRestart }: { needsRestart: boolean }) {
  const status = await inTurn(async () => {
    if (needsRestart && current) await restart()
  })
  return { settings, status }
}

/** Starts and stops run one after another. With none under way it begins at once, for a program that is ending. */
function inTurn(step: () => Promise<void>): Promise<KitchenServerStatus> {
  const turn = (lastTurn ? lastTurn.then(step) : step()).then(() => {
    if (lastTurn === turn) lastTurn = null
    return getKitchenServerStatus()
  })
  lastTurn = turn
  return turn
}

async function restart(options?: StartOptions): Promise<void> {
  await stop()
  const { pin, port } = getKitchenSettings()
  if (!pin) {
    lastError = 'KITCHEN_PIN_MISSING'
    return
  }
  try {
    const server = createKitchenServer({ pin, port, waiterPin: getWaiterPin(), shopPin: getShopPin(), ...options })
    await server.start()
    current = server
  } catch (error) {
    lastError = (error as NodeJS.ErrnoException).code ?? 'KITCHEN_START_FAILED'
    log.error('[kitchen] sunucu başlatılamadı:', error)
  }
}

async function stop(): Promise<void> {
  const server = current
  current = null
  lastError = null
  await server?.stop().catch(error => log.error('[kitchen] sunucu durdurulamadı:', error))
}
