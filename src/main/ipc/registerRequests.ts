import type { api } from '../../shared/api'
import { registerAppIpc } from './appIpc'
import { registerBackupIpc } from './backupIpc'
import { registerCariIpc } from './cariIpc'
import { registerCashAccountIpc } from './cashAccountIpc'
import { registerCheckIpc } from './checkIpc'
import { registerDashboardIpc } from './dashboardIpc'
import { registerKasaIpc } from './kasaIpc'
import { registerMasaIpc } from './masaIpc'
import { registerMenuIpc } from './menuIpc'
import { registerRaporIpc } from './raporIpc'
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
  restoran: [registerMasaIpc, registerTableIpc, registerMenuIpc],
  satis: [registerSatisIpc],
  alis: [registerAlisIpc],
  stok: [registerStokIpc],
}

export function registerRequests(): void {
  for (const register of Object.values(AREAS).flat()) register()
}
