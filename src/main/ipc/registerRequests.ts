import type { api } from '../../shared/api'
import { registerAppIpc } from './appIpc'
import { registerBackupIpc } from './backupIpc'
import { registerCariIpc } from './cariIpc'
import { registerCashAccountIpc } from './cashAccountIpc'
import { registerCheckIpc } from './checkIpc'
import { registerDashboardIpc } from './dashboardIpc'
import { registerKasaIpc } from './kasaIpc'
import { registerRaporIpc } from './raporIpc'
import { registerStokIpc } from './stokIpc'

/** An area of the table without its registration does not compile. */
const AREAS: Record<keyof typeof api, (() => void)[]> = {
  app: [registerAppIpc],
  backup: [registerBackupIpc],
  cari: [registerCariIpc],
  kasa: [registerKasaIpc, registerCashAccountIpc],
  dashboard: [registerDashboardIpc],
  rapor: [registerRaporIpc],
  cek: [registerCheckIpc],
  stok: [registerStokIpc],
}

export function registerRequests(): void {
  for (const register of Object.values(AREAS).flat()) register()
}
