/*
 * Enters the property side of the firm: a flat let to Ayşe with one rent paid in full and one in
 * part, a flat still to let, a plot sold to Kemal and a search by a would-be tenant. The lease has
 * to be moved to Ayşe before rents are recorded, so that they land on her account. Only her flat
 * is returned, as the tests go on with it.
 */
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { picksFromPaths } from '../../services/emlak/photos/photoTokens'
import { page } from '../page'
import { day, month } from './calendar'
import type { Office } from './firm'

const { photos, properties, rents, requests } = page.emlak

/** Ayşe's rent is 12.000,00. She still owes 4.000,00 of last month's, and this month's stands on no account yet. */
export async function letFlats({ ayse, kemal }: Office) {
  const flat = { property_type: 'daire', status: 'kiralik', room_count: 3, area_m2: 95, floor: 2 } as const
  const lease = { transaction_status: 'kiralandi', rent_day: 1, rent_amount_kurus: 12_000_00 } as const
  const { id } = await properties.create({
    ...flat,
    ...lease,
    title: 'Sahil Apartmanı 4',
    address: 'Sahil Yolu 18, Ayvalık',
    price_kurus: 12_000_00,
    tenant_name: 'Murat Şen',
    lease_start_date: `${month(0)}-01`,
  })
  // The flat was first let to someone else from this month. Ayşe's lease reaches two months back,
  // which makes three rents: two recorded below and this month's.
  const aysesFlat = await properties.update(id, {
    tenant_cari_account_id: ayse.id,
    tenant_name: ayse.name,
    lease_start_date: `${month(-2)}-01`,
    lease_end_date: day(300),
  })
  // No amount is given, so the full 12.000,00 are booked.
  await rents.recordPayment(id, { rent_period: month(-2), payment_date: `${month(-2)}-03`, payment_type: 'transfer' })
  await rents.recordPayment(id, { rent_period: month(-1), pay_kurus: 8_000_00, payment_type: 'transfer' })
  await addPhotos(id, ['7fb2d9', 'e3c9a0'])

  await properties.create({ ...flat, title: 'Çınar Sokak 7', address: 'Çınar Sokak 7, Cunda', price_kurus: 15_000_00 })
  // The commission is 2 % of the 1.800.000,00 paid, and 16.000,00 of it stay open after the part
  // payment.
  await properties.create({
    title: 'Zeytinlik, 4 dönüm',
    property_type: 'arsa',
    status: 'satilik',
    price_kurus: 1_900_000_00,
    transaction_status: 'satildi',
    buyer_cari_account_id: kemal.id,
    sale_price_kurus: 1_800_000_00,
    sale_date: day(0),
    commission_kurus: 36_000_00,
    commission_cari_account_id: kemal.id,
    commission_payment: { paid_kurus: 20_000_00, payment_type: 'transfer' },
  })
  // Çınar Sokak 7 fits this wish: a flat to let in Cunda for 15.000,00.
  await requests.create({
    customer_name: 'Deniz Yalçın',
    request_type: 'kiralik',
    property_type: 'daire',
    budget_max_kurus: 16_000_00,
    region: 'Cunda',
  })
  return { aysesFlat }
}

/** Each is a picture of one dot in that colour, chosen as in the file dialog. */
async function addPhotos(propertyId: number, colours: string[]): Promise<void> {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-photos-'))
  for (const colour of colours) {
    const file = path.join(folder, `${colour}.gif`)
    // The colour must be six hex digits. It makes the files differ, so one photo can't pass for
    // another.
    fs.writeFileSync(file, `47494638396101000100800000${colour}0000002c00000000010001000002024401003b`, 'hex')
    await photos.add(propertyId, picksFromPaths([file])[0]!.token)
  }
  // Each add was awaited, so none is still at work on a file here.
  fs.rmSync(folder, { recursive: true })
}
