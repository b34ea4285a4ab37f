import { cashAccounts } from '../../shared/api/kasa'
import {
  activateCashAccount,
  createCashAccount,
  deactivateCashAccount,
  getCashAccountById,
  getDefaultCashAccountId,
  listAllCashAccounts,
  listCashAccounts,
  setDefaultCashAccount,
  updateCashAccount,
} from '../services/kasa/cashAccountService'
import { handleArea } from './ipcHelper'

export function registerCashAccountIpc(): void {
  handleArea(cashAccounts, {
    list: listCashAccounts,
    listAll: listAllCashAccounts,
    get: getCashAccountById,
    create: createCashAccount,
    update: updateCashAccount,
    deactivate: deactivateCashAccount,
    activate: activateCashAccount,
    setDefault: setDefaultCashAccount,
    getDefaultId: getDefaultCashAccountId,
  })
}
