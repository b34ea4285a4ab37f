import { backup } from './backup'
import { cari } from './cari'
import { cek } from './cek'
import type { Calls } from './contract'
import { kasa } from './kasa'
import { rapor } from './rapor'
import { dashboard } from './rapor/dashboard'
import { app, logger } from './settings'
import { stok } from './stok'

/**
 * Every request that the page can send. The page's functions, the argument checks and the types of both sides
 * follow from this table.
 */
export const api = { app, backup, cari, dashboard, stok, kasa, rapor, cek }
export { logger }

export type Api = Calls<typeof api>
export type Logger = Calls<typeof logger>
