/** Open tabs as the desk, the waiters and the other services see them; all share one set of rules. */

export { getQuickNotes, setQuickNotes } from './quickNotes'
export { closeTab, payTabItems } from './tabs/closing'
export { addTabPayment, cancelTabPayment, equalSplitForTab } from './tabs/deposits'
export {
  applyTabDiscount,
  clearItemDiscount,
  clearTabDiscount,
  compItem,
  compTab,
  setItemDiscount,
} from './tabs/discounts'
export {
  getSentOrder,
  listUnsentItems,
  requestItemCancel,
  resolveItemCancelRequest,
  sendToKitchen,
} from './tabs/kitchen'
export { cancelTab, discardEmptyTab, mergeTabs, moveTab, openTab, releaseEmptyTab, setTabInfo } from './tabs/lifecycle'
export { addItemToTab, removeTabItem, setItemNote, updateTabItemQuantity } from './tabs/lines'
export { listTabPayments } from './tabs/tabRows'
export { getOpenTabById, listOpenTabs } from './tabs/views'
