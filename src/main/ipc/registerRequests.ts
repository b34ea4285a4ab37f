/*
 * Collects the registration functions of all areas and runs them one after another. The record
 * type asks for a key for each area of the request table, but it cannot see whether an area's
 * array is complete: restoran would still compile with five of its six functions. The test beside
 * this code finds such a gap by asking every declared channel. The table is imported as a type
 * only, since just its keys matter here.
 */
import type { api } from '../../shared/api'
import { registerAppIpc } from './appIpc'
import { registerBackupIpc } from './backupIpc'
import { registerCariIpc } from './cariIpc'
import { registerCashAccountIpc } from './cashAccountIpc'
import { registerCheckIpc } from './checkIpc'
import { registerDashboardIpc } from './dashboardIpc'
import { registerGunSonuIpc } from './gunSonuIpc'
import { registerKasaIpc } from './kasaIpc'
import { registerKitchenIpc } from './kitchenIpc'
import { registerMaliyetIpc } from './maliyetIpc'
import { registerMasaIpc } from './masaIpc'
import { registerMenuIpc } from './menuIpc'
import { registerPropertyPhotoIpc } from './propertyPhotoIpc'
import { registerRaporIpc } from './raporIpc'
import { registerRealEstateIpc } from './realEstateIpc'
import { registerReceiptIpc } from './receiptIpc'
import { registerRemovalIpc } from './removalIpc'
import { registerStokIpc } from './stokIpc'
import { registerTableIpc } from './tableIpc'
import { registerAlisIpc, registerSatisIpc } from './tradeIpc'
import { registerTurizmIpc } from './turizmIpc'

/** An area of the table without its registration does not compile. */
const AREAS: Record<keyof typeof api, (() => void)[]> = {
  app: [registerAppIpc],
  backup: [registerBackupIpc],
  cari: [registerCariIpc],
  kasa: [registerKasaIpc, registerCashAccountIpc],
  dashboard: [registerDashboardIpc],
  rapor: [registerRaporIpc],
  cek: [registerCheckIpc],
  turizm: [registerTurizmIpc],
  emlak: [registerRealEstateIpc, registerPropertyPhotoIpc],
  restoran: [
    registerMasaIpc,
    registerTableIpc,
    registerMenuIpc,
    registerMaliyetIpc,
    registerReceiptIpc,
    registerGunSonuIpc,
  ],
  lan: [registerKitchenIpc],
  satis: [registerSatisIpc],
  alis: [registerAlisIpc],
  stok: [registerStokIpc],
  removal: [registerRemovalIpc],
}

/**
 * flat joins the arrays into one list, so kasa, for example, adds two calls. A registration that
 * throws keeps those after it from running.
 */
export function registerRequests(): void {
  for (const register of Object.values(AREAS).flat()) register()
}
