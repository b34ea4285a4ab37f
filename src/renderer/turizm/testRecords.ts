import { fireEvent, render, screen } from '@testing-library/react'
import { createElement } from 'react'
import { vi } from 'vitest'
import { type ServiceKind, SUMMARY_KEYS } from '../../shared/api/turizm'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { chooseTab, type } from '../testing/user'
import { Turizm } from './Turizm'

/** What the tests of the tourism page start from: a core that holds one tour and one record of each service. */

export const TOUR = {
  id: 7,
  name: 'Kapadokya',
  type: 'tur',
  capacity: null,
  sold_pax: 10,
  price_per_person_kurus: 1000_00,
  agency_cari_account_id: null,
  agency_commission_bp: 0,
}
export const TOTALS = { transactions: [], incomeKurus: 0, expenseKurus: 0 }
const MONEY = { id: 7, paid_kurus: 300_00, remaining_kurus: 600_00, participant_count: 0, cari_account_id: null }
const PERIOD = { start_date: '2026-03-01', end_date: '2026-03-01', payment_status: 'kismi' }
const RECORDS = {
  hotel: {
    hotel_name: 'Ege Palas',
    check_in_date: '2026-03-01',
    check_out_date: '2026-03-04',
    pax: 2,
    room_count: 1,
    price_per_night_kurus: 300_00,
    total_kurus: 900_00,
    payment_status: 'kismi',
  },
  vehicle: { ...PERIOD, vehicle_desc: 'Minibus', total_kurus: 900_00 },
  insurance: { ...PERIOD, insured_name: 'Selin', insurance_company: 'Güven', premium_kurus: 900_00 },
  visa: { applicant_name: 'Can', country: 'Italy', application_date: '2026-03-01', fee_kurus: 900_00 },
}
export const TABS = {
  hotel: 'Hotel Reservations',
  vehicle: 'Vehicle Rental',
  insurance: 'Travel Insurance',
  visa: 'Visa Processing',
}

export function answer(request: (...args: never[]) => unknown, value: unknown): void {
  vi.mocked(request).mockImplementation(async () => value)
}

export function storeService(kind: ServiceKind, changes: object = {}): void {
  const record = { ...MONEY, ...RECORDS[kind], ...changes }
  answer(api.turizm[kind].list, [record])
  answer(api.turizm[kind].get, record)
  answer(api.turizm[kind].summary, { ...TOTALS, [SUMMARY_KEYS[kind]]: record })
}

export function storeTour(changes: object = {}, summary: object = {}): void {
  const tour = { ...TOUR, ...changes }
  const { list, get, create, update } = api.turizm.tours
  answer(list, [tour])
  for (const request of [get, create, update]) answer(request, tour)
  answer(api.turizm.tours.summary, { ...TOTALS, tour, ...summary })
}

export function startOffice(): void {
  vi.resetAllMocks()
  setLanguage('en')
  storeTour()
  for (const kind of Object.keys(TABS)) storeService(kind as ServiceKind)
  answer(api.turizm.participants.list, [])
  answer(api.cari.listNames, [{ id: 4, name: 'İpekyolu', account_type: 'agency', is_active: 1 }])
  answer(api.kasa.accounts.list, [{ id: 1, name: 'Till', is_default: 1 }])
}

/** Opens the page at a tab and presses the buttons one after the other, each as soon as it is there. */
export async function openTab(tab: string, ...buttons: string[]): Promise<void> {
  render(createElement(Turizm))
  chooseTab(tab)
  for (const name of buttons) fireEvent.click((await screen.findAllByRole('button', { name }))[0]!)
}

/** By the beginnings of the labels. */
export function fillIn(values: Record<string, string>): void {
  for (const [label, value] of Object.entries(values)) type(new RegExp(`^${label}`), value)
}
