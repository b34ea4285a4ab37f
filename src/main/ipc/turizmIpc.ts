/*
 * Attaches the tourism requests. Tours and participants have functions of their own, while hotel,
 * vehicle, insurance and visa share one set of record functions that take the kind as their first
 * argument. serviceHandlers builds the same group of handlers for each of these four, with the
 * kind already filled in, and the four service reports fill it in the same way. The kind is thus
 * fixed at registration and is never read from a request.
 */
import { api } from '../../shared/api'
import type { Handlers } from '../../shared/api/contract'
import type { ServiceKind, ServiceRequests } from '../../shared/api/turizm'
import { longReading } from '../reading/longReading'
import {
  addParticipantPayment,
  createParticipant,
  deleteParticipant,
  getParticipantSummary,
  listParticipants,
  updateParticipant,
} from '../services/turizm/participants/travelParticipantService'
import {
  bulkDeleteRecords,
  createRecord,
  getRecord,
  getRecordSummary,
  listRecords,
  recordServicePayment,
  softDeleteRecord,
  updateRecord,
} from '../services/turizm/records/recordService'
import { exportTourVoucherToPdf } from '../services/turizm/tours/tourExportService'
import {
  bulkDeleteTours,
  createTour,
  getTourById,
  getTourSummary,
  listTourNames,
  listTours,
  recordAgencyPayment,
  softDeleteTour,
  updateTour,
} from '../services/turizm/tours/tourService'
import { getAgencyCash, listAirlineEntries } from '../services/turizm/turizmCashLists'
import { getServiceReport, getTourReport } from '../services/turizm/turizmRaporService'
import { handleArea } from './ipcHelper'

export function registerTurizmIpc(): void {
  handleArea(api.turizm, {
    tours: {
      list: longReading(listTours),
      names: listTourNames,
      get: getTourById,
      create: createTour,
      update: updateTour,
      delete: softDeleteTour,
      bulkDelete: bulkDeleteTours,
      summary: getTourSummary,
      exportVoucher: exportTourVoucherToPdf,
      recordAgencyPayment,
    },
    hotel: serviceHandlers('hotel'),
    vehicle: serviceHandlers('vehicle'),
    insurance: serviceHandlers('insurance'),
    visa: serviceHandlers('visa'),
    participants: {
      list: listParticipants,
      create: createParticipant,
      update: updateParticipant,
      delete: deleteParticipant,
      summary: getParticipantSummary,
      addPayment: addParticipantPayment,
    },
    reports: {
      tourReport: longReading(getTourReport),
      hotelReport: longReading(filters => getServiceReport('hotel', filters)),
      vehicleRentalReport: longReading(filters => getServiceReport('vehicle', filters)),
      visaReport: longReading(filters => getServiceReport('visa', filters)),
      insuranceReport: longReading(filters => getServiceReport('insurance', filters)),
    },
    agencyCash: longReading(getAgencyCash),
    airlineEntries: longReading(listAirlineEntries),
  })
}

/**
 * Makes the handlers for one kind of service by putting the kind in front of the request's own
 * arguments: with 'hotel', a get for id 7 becomes getRecord('hotel', 7). The type parameter ties
 * the group to the requests of that one kind, so the data of a visa cannot be passed where a
 * hotel's is expected. A handler added here appears for all four kinds at once.
 */
function serviceHandlers<Kind extends ServiceKind>(kind: Kind): Handlers<ServiceRequests<Kind>> {
  return {
    list: longReading(filters => listRecords(kind, filters)),
    get: id => getRecord(kind, id),
    create: data => createRecord(kind, data),
    update: (id, data) => updateRecord(kind, id, data),
    delete: id => softDeleteRecord(kind, id),
    bulkDelete: ids => bulkDeleteRecords(kind, ids),
    summary: id => getRecordSummary(kind, id),
    // The request is named confirmPayment, but the service function behind it is
    // recordServicePayment.
    confirmPayment: (id, data) => recordServicePayment(kind, id, data),
  }
}
