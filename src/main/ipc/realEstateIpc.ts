/*
 * Attaches the real estate requests in four groups: properties, rents, requests and imports. The
 * services hold the logic; this code settles under which name the page reaches a function and
 * whether that function runs through longReading. The lists of properties and requests do, and so
 * do the three import previews, while single records, rents and changes are attached directly.
 */
import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import * as imports from '../services/emlak/emlakImportService'
import { openListingUrl, openMapsUrl } from '../services/emlak/openLinks'
import {
  createRequest,
  deleteRequest,
  getRequestById,
  linkRequestToProperty,
  listRequests,
  updateRequest,
} from '../services/emlak/realEstateRequestService'
import {
  bulkDeleteProperties,
  createProperty,
  getEmlakDashboardSummary,
  getPropertyById,
  getPropertySummary,
  getRentMonthReport,
  getTenantExitUnpaidRents,
  listDueRents,
  listProperties,
  listPropertyNames,
  listRentDues,
  listUnpaidRents,
  recordCommissionPayment,
  recordRentPayment,
  softDeleteProperty,
  updateProperty,
} from '../services/emlak/realEstateService'
import { handleArea } from './ipcHelper'

export function registerRealEstateIpc(): void {
  // Where a key is written in the short form, as with recordCommissionPayment, the function's name
  // is also the request's name, so renaming the function here means writing the key out.
  handleArea(api.emlak.properties, {
    list: longReading(listProperties),
    names: listPropertyNames,
    get: getPropertyById,
    create: createProperty,
    update: updateProperty,
    delete: softDeleteProperty,
    bulkDelete: bulkDeleteProperties,
    summary: getPropertySummary,
    recordCommissionPayment,
    openListingUrl,
    openMapsUrl,
  })
  handleArea(api.emlak.rents, {
    listUnpaid: listUnpaidRents,
    monthReport: getRentMonthReport,
    listDue: listDueRents,
    exitUnpaid: getTenantExitUnpaidRents,
    listDues: listRentDues,
    dashboardSummary: getEmlakDashboardSummary,
    recordPayment: recordRentPayment,
  })
  handleArea(api.emlak.requests, {
    list: longReading(listRequests),
    get: getRequestById,
    create: createRequest,
    update: updateRequest,
    delete: deleteRequest,
    linkToProperty: linkRequestToProperty,
  })
  // The three imports share one shape: download a template, select a file, preview it, commit it.
  // Only the preview is wrapped; the commit is attached directly.
  handleArea(api.emlak.imports, {
    properties: {
      downloadTemplate: imports.downloadPropertyTemplate,
      selectImportFile: imports.selectPropertyImportFile,
      previewImport: longReading(imports.previewPropertyImport),
      commitImport: imports.commitPropertyImport,
    },
    requests: {
      downloadTemplate: imports.downloadRequestTemplate,
      selectImportFile: imports.selectRequestImportFile,
      previewImport: longReading(imports.previewRequestImport),
      commitImport: imports.commitRequestImport,
    },
    rentHistory: {
      downloadTemplate: imports.downloadRentHistoryTemplate,
      selectImportFile: imports.selectRentHistoryFile,
      previewImport: longReading(imports.previewRentHistoryImport),
      commitImport: imports.commitRentHistoryImport,
    },
  })
}
