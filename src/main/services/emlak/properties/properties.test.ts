import { describe, expect, it, onTestFinished, vi } from 'vitest'
import type { PropertyFields, PropertyFilters } from '../../../../shared/api/emlak'
import { closeDatabase, getDatabase } from '../../../database/db'
import { insertRow } from '../../../database/rows'
import { setLanguage, type TextKey } from '../../../i18n'
import { expectRefusal } from '../../../testing/checks'
import { balanceOf, letFlat, moveToDay, properties, rents } from '../../../testing/estateBooks'
import { AYSE, BANK, cashRows, enterCash, KEMAL, movements, TODAY, useTravelBooks } from '../../../testing/travelBooks'
import { page } from '../../../wholeBooks/page'

useTravelBooks()

const COMMISSION = { commission_kurus: 1000, commission_cari_account_id: KEMAL }
const collect = (id: number, amount_kurus: number) =>
  properties.recordCommissionPayment(id, { amount_kurus, transaction_date: TODAY })
const sell = async (data: PropertyFields = {}) =>
  (await properties.create({ title: 'Land', transaction_status: 'satildi', ...COMMISSION, ...data })).id

describe('a property', () => {
  it.each<[PropertyFields, TextKey]>([
    [{ title: ' ' }, 'errTravel.realEstate_title_required'],
    [{ property_type: 'villa' as never }, 'errTravel.realEstate_invalid_type'],
    [{ lease_end_date: '2026-02-30' }, 'errTravel.realEstate_contract_date_invalid'],
    [{ lease_end_date: '2025-11-30' }, 'errTravel.realEstate_contract_end_before_start'],
    [{ buyer_cari_account_id: 99 }, 'errTravel.realEstate_cari_not_found'],
    [{ listing_url: 'javascript:alert(1)' }, 'errTravel.realEstate_listing_url_invalid'],
    [{ ...COMMISSION, commission_payment: { paid_kurus: 1001 } }, 'errTravel.payment_exceeds_remaining'],
  ])('is neither created nor changed with %j', async (data, refusal) => {
    await expectRefusal(letFlat(data), refusal)
    await expectRefusal(properties.update(await letFlat(), data), refusal)
  })

  it('keeps what an update leaves out, and a partner only while it is shared', async () => {
    const created = await properties.create({
      title: ' Sea \u00a0View ',
      floor: 0,
      is_shared: true,
      partner_name: ' Ege ',
      listing_url: 'a.com',
    })
    expect(created).toMatchObject({
      title: 'Sea View',
      property_type: 'daire',
      status: 'kiralik',
      transaction_status: 'portfoy',
    })
    expect(created).toMatchObject({ floor: 0, room_count: null, partner_name: 'Ege', listing_url: 'https://a.com' })
    expect(await properties.update(created.id, { is_shared: false })).toEqual({
      ...created,
      is_shared: 0,
      partner_name: null,
    })
  })

  it.each<[PropertyFilters, string[]]>([
    [{}, ['Land', 'Flat']],
    [{ search: 'ÜSKÜDAR' }, ['Flat']],
    [{ search: '%' }, []],
    [{ shared: true }, ['Land']],
    [{ shared: 'true' as never, transaction_status: 'kiralandi' }, ['Flat']],
    [{ property_type: 'arsa', status: 'satilik' }, ['Land']],
  ])('is listed by %j', async (filters, titles) => {
    await letFlat({ address: 'Üsküdar' })
    await sell({ property_type: 'arsa', status: 'satilik', is_shared: true })
    expect((await properties.list(filters)).map(property => property.title)).toEqual(titles)
  })

  it('is deleted with its debts once its cash is cancelled; several go all or none', async () => {
    const [free, id] = [await sell(), await letFlat({ tenant_cari_account_id: AYSE })]
    await rents.recordPayment(id, {})
    await enterCash({ amount_kurus: 50, transaction_type: 'expense', property_id: id })
    await expectRefusal(properties.bulkDelete([free, id]), 'errTravel.realEstate_has_cash', { count: 2 })
    await page.kasa.bulkCancel([1, 2])
    await expectRefusal(properties.bulkDelete([free, free]), 'errTravel.realEstate_not_found')
    expect(await properties.bulkDelete([free, id])).toEqual({ success: true, count: 2 })
    expect([movements(), await properties.summary(id), await properties.names()]).toEqual([[], null, []])
  })

  it('leaves what its tenants have paid on their accounts paid when it is deleted', async () => {
    const [left, id] = [
      await letFlat({ tenant_cari_account_id: AYSE }),
      await letFlat({ tenant_cari_account_id: KEMAL }),
    ]
    await properties.update(left, { transaction_status: 'portfoy' })
    await rents.recordPayment(id, { pay_kurus: 100 })
    const payment = { transaction_type: 'income', transaction_date: TODAY, amount_kurus: 800 } as const
    for (const cari_account_id of [AYSE, KEMAL]) await page.kasa.createLinked({ ...payment, cari_account_id })
    await page.kasa.cancel(1)
    await properties.bulkDelete([left, id])
    expect([await balanceOf(AYSE), await balanceOf(KEMAL)]).toEqual([100, 100])
  })

  it('leaves a rent that its tenant had paid on his account before he left', async () => {
    const id = await letFlat({ tenant_cari_account_id: AYSE })
    const payment = { transaction_type: 'income', transaction_date: TODAY, amount_kurus: 900 } as const
    await page.kasa.createLinked({ ...payment, cari_account_id: AYSE })
    await properties.update(id, { transaction_status: 'portfoy' })
    await properties.delete(id)
    expect(await balanceOf(AYSE)).toBe(0)
  })

  it('leaves a commission that was raised after its payer had paid some of it on his account', async () => {
    const id = await letFlat(COMMISSION)
    const payment = { transaction_type: 'income', transaction_date: TODAY, amount_kurus: 300 } as const
    await page.kasa.createLinked({ ...payment, cari_account_id: KEMAL })
    await properties.update(id, { commission_kurus: 1100 })
    await properties.delete(id)
    expect(await balanceOf(KEMAL)).toBe(800)
  })

  it('takes its commission along when it was entered twice and the other one’s is collected', async () => {
    const deal = { commission_kurus: 1000, commission_cari_account_id: KEMAL }
    const [mistake, id] = [await letFlat(deal), await letFlat(deal)]
    await properties.recordCommissionPayment(id, { amount_kurus: 1000, transaction_date: TODAY })
    await properties.delete(mistake)
    expect(await balanceOf(KEMAL)).toBe(0)
  })

  it('takes a former tenant’s commission along', async () => {
    const id = await letFlat({ commission_kurus: 1000, commission_cari_account_id: KEMAL })
    moveToDay('2026-03-08')
    await properties.update(id, { tenant_name: 'Ali', commission_cari_account_id: AYSE })
    await properties.delete(id)
    expect(movements()).toEqual([])
  })

  it('reopens the requests that it no longer fulfils', async () => {
    const id = await letFlat()
    for (const request_type of ['kiralik', 'satilik']) {
      insertRow('real_estate_requests', {
        customer_name: 'A',
        request_type,
        status: 'karsilandi',
        matched_property_id: id,
      })
    }
    const requests = () =>
      getDatabase().prepare('SELECT status, matched_property_id FROM real_estate_requests').raw().all()
    await properties.update(id, { transaction_status: 'satildi' })
    expect(requests()).toEqual([
      ['aktif', null],
      ['karsilandi', id],
    ])
    await properties.delete(id)
    expect(requests()[1]).toEqual(['aktif', null])
  })
})

describe('a tenant', () => {
  it.each<[PropertyFields, PropertyFields, boolean]>([
    [{ tenant_name: 'İsmail' }, { tenant_name: ' ISMAIL ' }, false],
    [{}, { tenant_name: 'Ayşe Nur' }, true],
    [{ tenant_name: 'AYŞE' }, { tenant_cari_account_id: AYSE }, false],
    [{}, { tenant_cari_account_id: KEMAL }, true],
    [{ tenant_cari_account_id: AYSE }, { tenant_name: 'Other' }, false],
    [{ tenant_cari_account_id: AYSE }, { tenant_cari_account_id: null }, true],
    [{ tenant_name: null }, { tenant_name: 'Kemal' }, false],
  ])('%j saved as %j is another person: %s', async (before, after, isAnother) => {
    const id = await letFlat(before)
    await properties.update(id, after)
    const { property, tenantHistory } = (await properties.summary(id))!
    expect([property.lease_start_date, tenantHistory.length]).toEqual(isAnother ? [TODAY, 1] : ['2025-12-01', 0])
  })

  it('goes into the history, and the next lease starts today unless it says otherwise', async () => {
    const id = await letFlat({ lease_end_date: '2026-01-31', tenant_phone: '0532' })
    expect(await properties.update(id, { tenant_name: 'Kemal' })).toMatchObject({ lease_start_date: TODAY })
    const next = { tenant_name: 'Ali', lease_start_date: '2026-02-01', lease_end_date: '2027-01-31' }
    expect(await properties.update(id, next)).toMatchObject(next)
    expect(await properties.update(id, { transaction_status: 'pasif', tenant_name: 'Ali' })).toMatchObject({
      tenant_name: null,
      rent_day: null,
      rent_amount_kurus: 0,
      lease_end_date: null,
    })
    expect(await properties.update(id, { transaction_status: 'kiralandi' })).toMatchObject({ lease_start_date: TODAY })
    expect((await properties.summary(id))!.tenantHistory).toMatchObject([
      { tenant_name: 'Ali', start_date: '2026-02-01', end_date: TODAY },
      { tenant_name: 'Kemal' },
      { tenant_name: 'Ayşe', tenant_phone: '0532', rent_amount_kurus: 900, end_date: '2026-01-31' },
    ])
  })
})

describe('a lease', () => {
  const past = { lease_start_date: '2026-02-01', lease_end_date: '2026-02-28' }
  const today = { lease_start_date: TODAY, lease_end_date: null }

  it.each<[PropertyFields, PropertyFields, PropertyFields]>([
    [past, { tenant_name: 'Kemal' }, today],
    [past, { tenant_name: 'Kemal', lease_start_date: null, lease_end_date: null }, today],
    [{ lease_end_date: '2026-11-30' }, { tenant_name: 'Kemal' }, { ...today, lease_end_date: '2026-11-30' }],
    [{}, { tenant_name: 'Kemal', ...past }, past],
    [past, { lease_start_date: null }, past],
    [{ transaction_status: 'portfoy', lease_start_date: null }, { lease_end_date: '2026-02-28' }, today],
  ])('of %j saved as %j reaches back only by a typed start', async (before, after, lease) => {
    const id = await letFlat(before)
    expect(await properties.update(id, { transaction_status: 'kiralandi', ...after })).toMatchObject(lease)
  })
})

describe('a commission', () => {
  it('becomes a debt with the deal and is collected up to its amount, also after the tenant has left', async () => {
    const { id } = await properties.create({ title: 'Flat', ...COMMISSION })
    await expectRefusal(collect(id, 100), 'errTravel.realEstate_commission_not_closed')
    const commission_payment = { paid_kurus: 400, payment_type: 'cash' as const, cash_account_id: BANK }
    const saved = await properties.update(id, { transaction_status: 'kiralandi', commission_payment })
    expect(saved).toMatchObject({ commission_paid_kurus: 400, commission_remaining_kurus: 600 })
    await expectRefusal(
      properties.update(id, { transaction_status: 'portfoy', commission_kurus: 100 }),
      'errTravel.realEstate_commission_status_locked',
    )
    await properties.update(id, { transaction_status: 'portfoy' })
    await properties.update(id, { notes: 'empty again' })
    expect(await collect(id, 600)).toMatchObject({ paid_kurus: 1000, remaining_kurus: 0 })
    await expectRefusal(collect(id, 1), 'errTravel.payment_nothing_due')

    expect(movements('id, cari_account_id, transaction_type, amount_kurus')).toEqual([
      [1, KEMAL, 'debt', 1000],
      [2, KEMAL, 'collection', 400],
      [3, KEMAL, 'collection', 600],
    ])
    expect(cashRows('category, cash_account_id, description')[0]).toEqual([
      'emlak_komisyon',
      BANK,
      'Commission collection — Flat',
    ])
    await page.kasa.cancel(1)
    expect(await properties.get(id)).toMatchObject({ commission_paid_kurus: 600, commission_remaining_kurus: 400 })
  })

  it.each<[PropertyFields, TextKey]>([
    [{ transaction_status: 'portfoy' }, 'errTravel.realEstate_commission_status_locked'],
    [{ commission_kurus: 399 }, 'errTravel.realEstate_commission_below_paid'],
    [{ commission_cari_account_id: null }, 'errTravel.realEstate_commission_cari_locked'],
  ])('that is partly collected refuses %j', async (change, refusal) => {
    const id = await sell({ commission_payment: { paid_kurus: 400 } })
    await expectRefusal(properties.update(id, change), refusal)
  })

  it('goes with a sale that is called off, as the buyer does', async () => {
    const id = await sell({ buyer_cari_account_id: AYSE, sale_price_kurus: 5000, sale_date: TODAY })
    const open = await properties.update(id, { transaction_status: 'portfoy' })
    expect(open).toMatchObject({
      buyer_name: null,
      sale_price_kurus: 0,
      sale_date: null,
      commission_cari_transaction_id: null,
    })
    expect(movements()).toEqual([])
  })

  it.each<[PropertyFields, number]>([
    [{ buyer_cari_account_id: KEMAL }, 0],
    [{ buyer_name: 'KEMAL' }, 0],
    [{}, 0],
    [{ buyer_cari_account_id: AYSE }, 1000],
    [{ buyer_name: 'Ali' }, 1000],
  ])('of a called-off sale to %j leaves account 2 owing %s for the next one', async (buyer, owedKurus) => {
    const id = await sell(buyer)
    await properties.update(id, { transaction_status: 'portfoy' })
    await properties.update(id, { transaction_status: 'satildi', buyer_name: 'Next' })
    expect(await balanceOf(KEMAL)).toBe(owedKurus)
  })

  it.each<PropertyFields[]>([
    [{ transaction_status: 'portfoy' }, { transaction_status: 'satildi', commission_cari_account_id: AYSE }],
    [{ tenant_name: 'Ali', commission_cari_account_id: AYSE }],
    [{ tenant_name: 'Ali' }, { commission_cari_account_id: AYSE }],
    [
      { commission_kurus: 900 },
      { commission_kurus: 1000 },
      { tenant_name: 'Ali' },
      { commission_cari_account_id: AYSE },
    ],
    [
      { title: 'Loft', commission_kurus: 900 },
      { commission_kurus: 1000 },
      { tenant_name: 'Ali', commission_cari_account_id: AYSE },
    ],
  ])('that a former tenant owes stays his beside that of the next deal, saved as %j', async (...saves) => {
    const id = await letFlat(COMMISSION)
    moveToDay('2026-03-08')
    for (const save of saves) await properties.update(id, save)
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([1000, 1000])
  })

  it.each<[payer: number | null, ...PropertyFields[]]>([
    [KEMAL, { transaction_status: 'portfoy' }, { transaction_status: 'kiralandi', tenant_name: 'Ali' }],
    [KEMAL, { tenant_name: 'Ali' }],
    [null, { tenant_name: 'Ali' }],
  ])('that account %s has paid leaves the next one to another, after %j', async (payer, ...saves) => {
    const commission = { commission_kurus: 1000, commission_cari_account_id: payer }
    const id = await letFlat({ ...commission, commission_payment: { paid_kurus: 1000 } })
    moveToDay('2026-03-08')
    const next = { commission_kurus: 1200, commission_cari_account_id: AYSE }
    await expectRefusal(properties.update(id, next), 'errTravel.realEstate_commission_cari_locked')
    const last = saves.pop()
    for (const save of saves) await properties.update(id, save)
    const saved = await properties.update(id, { ...last, ...next })
    expect(saved).toMatchObject({ commission_paid_kurus: 0, commission_remaining_kurus: 1200 })
    expect(await collect(id, 500)).toMatchObject({ paid_kurus: 500, remaining_kurus: 700 })
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([0, 700])
  })

  // The amounts are the former deal's, what is collected of it, and the next one's.
  it.each([
    [1000, 1000, 1200],
    [1000, 400, 1200],
    [1000, 0, 1200],
    [1000, 0, 1000],
  ])('of %s, %s collected, is its payer’s own however late the next account is chosen', async (owed, paid, next) => {
    const payment = { paid_kurus: paid }
    const id = await letFlat({ ...COMMISSION, commission_kurus: owed, commission_payment: payment })
    const balances = async () => [await balanceOf(KEMAL), await balanceOf(AYSE)]
    moveToDay('2026-03-08')
    const first = await properties.update(id, { tenant_name: 'Ali', commission_kurus: next })
    expect([first.commission_paid_kurus, ...(await balances())]).toEqual([paid, next - paid, 0])
    moveToDay('2026-04-09')
    const second = await properties.update(id, { commission_cari_account_id: AYSE })
    expect([second.commission_paid_kurus, ...(await balances())]).toEqual([0, owed - paid, next])
    expect(await properties.update(id, { commission_cari_account_id: KEMAL })).toMatchObject({
      ...first,
      commission_cari_transaction_id: expect.any(Number),
      updated_at: expect.any(String),
    })
    expect(await balances()).toEqual([next - paid, 0])
  })

  it.each([
    [1000, 1200, 0],
    [400, 2200, 600],
    [0, 1000, 1000],
  ])('with %s collected is the next payer’s also in books of an earlier release', async (paid_kurus, next, owed) => {
    const id = await letFlat({ ...COMMISSION, commission_payment: { paid_kurus } })
    moveToDay('2026-03-08')
    await properties.update(id, { tenant_name: 'Ali', commission_kurus: next })
    getDatabase().exec('DELETE FROM real_estate_rent_periods')
    closeDatabase()
    expect(await balanceOf(KEMAL)).toBe(next - paid_kurus)
    await properties.update(id, { commission_cari_account_id: AYSE })
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([owed, next])
  })

  it('that was a slip of the night leaves its account the next morning, also after a restart', async () => {
    vi.stubEnv('TZ', 'Europe/Istanbul')
    onTestFinished(() => void vi.unstubAllEnvs())
    vi.setSystemTime('2026-03-08T01:00+03:00')
    const id = await letFlat(COMMISSION)
    vi.setSystemTime('2026-03-08T09:00+03:00')
    await properties.update(id, { tenant_name: 'Ali' })
    closeDatabase()
    await properties.update(id, { commission_cari_account_id: AYSE })
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([0, 1000])
  })

  it('of a sale that is called off leaves its payer with what he owes and has paid for a letting', async () => {
    const id = await letFlat({ ...COMMISSION, commission_payment: { paid_kurus: 400 } })
    moveToDay('2026-03-08')
    await properties.update(id, { transaction_status: 'satildi', buyer_name: 'Ali', commission_kurus: 5000 })
    expect(await balanceOf(KEMAL)).toBe(4600)
    const open = await properties.update(id, { transaction_status: 'portfoy' })
    expect(open).toMatchObject({
      commission_kurus: 1000,
      commission_paid_kurus: 400,
      commission_cari_account_id: KEMAL,
    })
    expect(await balanceOf(KEMAL)).toBe(600)
  })

  it('that was paid in cash for a letting keeps no sale from being called off', async () => {
    const id = await letFlat({ commission_kurus: 3000, commission_payment: { paid_kurus: 3000 } })
    moveToDay('2026-03-08')
    const sale = { transaction_status: 'satildi', buyer_cari_account_id: KEMAL, ...COMMISSION } as const
    await properties.update(id, sale)
    expect(await balanceOf(KEMAL)).toBe(1000)
    const open = await properties.update(id, { transaction_status: 'portfoy' })
    expect(open).toMatchObject({ commission_kurus: 3000, commission_remaining_kurus: 0 })
    expect(await balanceOf(KEMAL)).toBe(0)
  })

  it('charged by mistake can be taken off an account that has paid an earlier one', async () => {
    const id = await letFlat({ ...COMMISSION, commission_payment: { paid_kurus: 1000 } })
    for (const [day, payer] of [
      ['2026-03-08', AYSE],
      ['2026-03-09', KEMAL],
      ['2026-03-10', AYSE],
    ] as const) {
      moveToDay(day)
      await properties.update(id, { tenant_name: day, commission_cari_account_id: payer })
    }
    expect(await balanceOf(KEMAL)).toBe(1000)
    const mistake = movements('id, cari_account_id, transaction_type').findLast(
      ([, account, type]) => account === KEMAL && type === 'debt',
    )
    await page.cari.cancelTransaction(mistake![0] as number)
    expect(await balanceOf(KEMAL)).toBe(0)
  })

  it('of a letting is still owed when its payer is named again after a sale that was called off', async () => {
    const id = await letFlat(COMMISSION)
    moveToDay('2026-03-08')
    await properties.update(id, { transaction_status: 'satildi' })
    await properties.update(id, { transaction_status: 'portfoy' })
    await properties.update(id, { commission_cari_account_id: KEMAL })
    expect(await balanceOf(KEMAL)).toBe(1000)
  })

  it('that is collected for a sale leaves the one for a letting to the new owner', async () => {
    const id = await sell({ commission_payment: { paid_kurus: 1000 } })
    moveToDay('2026-03-08')
    const letting = {
      transaction_status: 'kiralandi',
      commission_cari_account_id: AYSE,
      commission_kurus: 300,
    } as const
    expect(await properties.update(id, letting)).toMatchObject({ commission_paid_kurus: 0 })
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([0, 300])
    const [[debt]] = movements('id') as [[number]]
    await expect(page.cari.cancelTransaction(debt)).rejects.toThrow('real estate')
  })

  it('leaves an account that was a slip, also when the tenant’s name was one and was mended first', async () => {
    const id = await letFlat(COMMISSION)
    for (const save of [{ tenant_name: 'Ayşe Nur' }, { commission_cari_account_id: AYSE }]) {
      vi.advanceTimersByTime(60_000)
      await properties.update(id, save)
    }
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([0, 1000])
  })

  it('leaves a former payer with his own when he was charged for the next tenant by mistake', async () => {
    const id = await letFlat(COMMISSION)
    moveToDay('2026-03-08')
    const next = { commission_kurus: 1200, commission_cari_account_id: AYSE }
    for (const save of [{ tenant_name: 'Ali', commission_kurus: 2200 }, { tenant_name: 'Ali Can' }, next]) {
      await properties.update(id, save)
    }
    expect([await balanceOf(KEMAL), await balanceOf(AYSE)]).toEqual([1000, 1200])
  })

  it('keeps its date through a new title and language, and takes today with a new amount', async () => {
    const id = await sell()
    const debt = () => movements('amount_kurus, description, transaction_date')
    moveToDay('2027-01-10')
    setLanguage('tr')
    await properties.update(id, { title: 'Arsa' })
    expect(debt()).toEqual([[1000, 'Komisyon — Arsa', TODAY]])
    await properties.update(id, { commission_kurus: 1200 })
    expect(debt()).toEqual([[1200, 'Komisyon — Arsa', '2027-01-10']])
  })

  it('drops a deleted account while the property is open, and names it once the deal is closed', async () => {
    const { id } = await properties.create({ title: 'Flat', ...COMMISSION })
    await page.cari.delete(KEMAL)
    await expectRefusal(properties.update(id, { transaction_status: 'satildi' }), 'errTravel.realEstate_cari_not_found')
    expect(await properties.update(id, { notes: 'x' })).toMatchObject({ commission_cari_account_id: null })
  })
})
