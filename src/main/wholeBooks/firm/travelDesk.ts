import { page } from '../page'
import { day } from './calendar'
import type { Office } from './firm'

const { hotel, insurance, participants, tours, vehicle, visa } = page.turizm

/** Ayşe owes 3.000,00 of her tour of 5.000,00, and 1.200,00 for her visa. */
export async function runTravelDesk({ agency, ayse, kemal }: Office) {
  const today = day(0)
  const soldByAgency = {
    start_date: today,
    end_date: today,
    agency_cari_account_id: agency.id,
    agency_commission_bp: 10_00,
  }
  const boatTrip = await tours.create({
    ...soldByAgency,
    name: 'Adalar Tekne Turu',
    type: 'tur',
    sold_pax: 12,
    price_per_person_kurus: 900_00,
  })
  await tours.recordAgencyPayment(boatTrip.id, {
    amount_kurus: 4_000_00,
    payment_type: 'transfer',
    transaction_date: today,
  })
  await tours.create({
    ...soldByAgency,
    name: 'Havalimanı Transferi',
    type: 'transfer',
    sold_pax: 4,
    price_per_person_kurus: 350_00,
  })

  await tours.create({
    name: 'Zeytin Hasadı Gezisi',
    type: 'ozel_gezi',
    start_date: day(9),
    sold_pax: 6,
    price_per_person_kurus: 700_00,
  })

  const tour = await tours.create({
    name: 'Kapadokya Turu',
    type: 'tur',
    start_date: today,
    end_date: day(3),
    capacity: 16,
    price_per_person_kurus: 5_000_00,
  })
  const seat = { tour_id: tour.id, price_kurus: 5_000_00 }
  await participants.create({
    ...seat,
    full_name: ayse.name,
    cari_account_id: ayse.id,
    payment: { paid_kurus: 2_000_00 },
  })
  await participants.create({
    ...seat,
    full_name: 'Selin Kaya',
    payment: { paid_kurus: 5_000_00, payment_type: 'card' },
  })
  await page.kasa.create({
    transaction_type: 'expense',
    amount_kurus: 3_500_00,
    category: 'expense',
    description: 'Otobüs',
    tour_id: tour.id,
    transaction_date: today,
  })
  const aysesVisa = await visa.create({
    applicant_name: ayse.name,
    country: 'İtalya',
    application_date: today,
    appointment_date: day(6),
    fee_kurus: 1_200_00,
    cari_account_id: ayse.id,
  })

  const forKemal = { cari_account_id: kemal.id, paid_kurus: 500_00 }
  const days = { start_date: today, end_date: day(3) }
  await hotel.create({
    ...forKemal,
    hotel_name: 'Taş Konak Otel',
    check_in_date: today,
    check_out_date: day(3),
    pax: 2,
    room_count: 1,
    price_per_night_kurus: 2_400_00,
  })
  await vehicle.create({
    ...forKemal,
    ...days,
    vehicle_desc: 'Küçük otomobil',
    plate: '10 AB 123',
    daily_rate_kurus: 1_100_00,
  })
  await insurance.create({
    ...forKemal,
    ...days,
    insured_name: kemal.name,
    insurance_company: 'Pusula Sigorta',
    premium_kurus: 650_00,
    commission_kurus: 65_00,
  })
  await page.kasa.create({
    transaction_type: 'income',
    amount_kurus: 2_850_00,
    category: 'airline_revenue',
    provider: 'PGS',
    ticket_no: '624-1187',
    passenger_name: kemal.name,
    payment_type: 'card',
    transaction_date: today,
  })
  return { tour, aysesVisa }
}
