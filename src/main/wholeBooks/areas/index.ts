import type { Area } from '../area'
import { cari } from './cari'
import { cek } from './cek'
import { emlak } from './emlak'
import { kasa } from './kasa'
import { restoran } from './restoran'
import { shop } from './shop'
import { stok } from './stok'
import { trade } from './trade'
import { turizm } from './turizm'

/** An area stands after those that it posts into: the books are prepared in this order and taken back against it. */
export const AREAS: Record<string, Area> = {
  cari,
  kasa,
  cek,
  stok,
  trade,
  restoran,
  shop,
  turizm,
  emlak,
}
