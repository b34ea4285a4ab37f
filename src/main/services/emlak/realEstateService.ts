/** Properties, their tenants, rents and commissions. The money itself stands in the accounts and the cash book. */
export { recordCommissionPayment } from './properties/commission'
export { bulkDeleteProperties, deletePropertyRows, listPropertyDebts, softDeleteProperty } from './properties/deleting'
export { getPropertyById, getPropertySummary } from './properties/record'
export { createProperty, updateProperty } from './properties/saving'
export { listProperties, listPropertyNames } from './propertyRows'
export { recordRentPayment } from './rent/collecting'
export { getTenantExitUnpaidRents, listRentDues, type RentDueItem } from './rent/dues'
export { getEmlakDashboardSummary, getRentMonthReport, listDueRents, listUnpaidRents } from './rent/monthLists'
