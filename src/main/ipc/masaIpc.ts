/*
 * Connects the requests about a restaurant's open tabs, their lines, discounts and payments to the
 * functions that answer them. Each call of handleArea pairs one group of the request table with an
 * object whose keys are the request names, so a request reaches the function that stands under its
 * own key. The functions are handed over, not called here, and take their arguments from the
 * request.
 */
import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import * as masa from '../services/restoran/masaService'
import { getRestoranReport } from '../services/restoran/restoranRaporService'
import { handleArea } from './ipcHelper'

export function registerMasaIpc(): void {
  handleArea(api.restoran.tabs, {
    list: masa.listOpenTabs,
    get: masa.getOpenTabById,
    open: masa.openTab,
    setInfo: masa.setTabInfo,
    move: masa.moveTab,
    merge: masa.mergeTabs,
    cancel: masa.cancelTab,
    discardEmpty: masa.discardEmptyTab,
  })
  handleArea(api.restoran.lines, {
    add: masa.addItemToTab,
    setQuantity: masa.updateTabItemQuantity,
    setNote: masa.setItemNote,
    remove: masa.removeTabItem,
    resolveCancelRequest: masa.resolveItemCancelRequest,
    listUnsent: masa.listUnsentItems,
    sendToKitchen: masa.sendToKitchen,
    getSent: masa.getSentOrder,
  })
  handleArea(api.restoran.quickNotes, { get: masa.getQuickNotes, set: masa.setQuickNotes })
  handleArea(api.restoran.discounts, {
    setOnLine: masa.setItemDiscount,
    compLine: masa.compItem,
    clearLine: masa.clearItemDiscount,
    setOnTab: masa.applyTabDiscount,
    compTab: masa.compTab,
    clearTab: masa.clearTabDiscount,
  })
  handleArea(api.restoran.payments, {
    addDeposit: masa.addTabPayment,
    cancelDeposit: masa.cancelTabPayment,
    listDeposits: masa.listTabPayments,
    equalSplit: masa.equalSplitForTab,
    payItems: masa.payTabItems,
    closeTab: masa.closeTab,
  })
  // The report is the only handler of this area that goes through longReading.
  handleArea(api.restoran.reports, { get: longReading(getRestoranReport) })
}
