import { backup } from './backup'
import { cari } from './cari'
import { cek } from './cek'
import type { Calls } from './contract'
import { emlak } from './emlak'
import { kasa } from './kasa'
import { lan } from './lan'
import { rapor } from './rapor'
import { dashboard } from './rapor/dashboard'
import { removal } from './removal'
import { restoran } from './restoran'
import { app, logger } from './settings'
import { stok } from './stok'
import { alis, satis } from './trade'
import { turizm } from './turizm'

/**
 * Every request that the page can send. The page's functions, the argument checks and the types of both sides
 * follow from this table.
 */
export const api = {
  app,
  backup,
  cari,
  dashboard,
  stok,
  satis,
  alis,
  kasa,
  rapor,
  cek,
  turizm,
  emlak,
  restoran,
  lan,
  removal,
}
export { logger }

export type Api = Calls<typeof api>
export type Logger = Calls<typeof logger>
