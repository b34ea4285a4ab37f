import { describe, expect, it, vi } from 'vitest'
import type { PropertyFields, RentPaymentOptions } from '../../../../shared/api/emlak'
import { getDatabase } from '../../../database/db'
import type { TextKey } from '../../../i18n'
import { expectRefusal } from '../../../testing/checks'
import { balanceOf, letFlat, moveToDay, properties, rents } from '../../../testing/estateBooks'
import { AYSE, cashRows, KEMAL, movements, TODAY, useTravelBooks } from '../../../testing/travelBooks'
import { page } from '../../../wholeBooks/page'
import { cancelCashTransaction } from '../../kasa/cashService'
import { listRentDues } from './dues'

useTravelBooks()

const WITH_ACCOUNT = { tenant_cari_account_id: AYSE }
const dues = () => listRentDues().map(due => [due.rent_period, due.remaining_kurus])
const debts = () =>
  movements('transaction_type, cari_account_id, amount_kurus, due_date').filter(([type]) => type === 'debt')

describe('a collection', () => {
  it('writes the month’s debt once, and a cancelled receipt reopens the month on the same debt', async () => {
    const id = await letFlat({ ...WITH_ACCOUNT, rent_day: 31 })
    expect(await rents.recordPayment(id, { pay_kurus: 400 })).toMatchObject({ paid_kurus: 400, remaining_kurus: 500 })
    await expectRefusal(rents.recordPayment(id, { pay_kurus: 501 }), 'errTravel.payment_exceeds_remaining')
    await rents.recordPayment(id, {})
    await expectRefusal(rents.recordPayment(id, {}), 'errTravel.realEstate_rent_already_collected', {
      period: '2026-03',
    })
    await page.kasa.cancel(1)
    expect(await rents.recordPayment(id, {})).toMatchObject({ paid_kurus: 900, remaining_kurus: 0 })

    expect(movements('id, transaction_type, amount_kurus, transaction_date, description')).toEqual([
      [1, 'debt', 900, '2026-03-28', 'Rent due — Flat (2026-03)'],
      [3, 'collection', 500, TODAY, 'Rent — Flat (Ayşe)'],
      [4, 'collection', 400, TODAY, 'Rent — Flat (Ayşe)'],
    ])
    expect(cashRows('category, property_id, rent_period, amount_kurus')).toEqual([
      ['emlak_kira', id, '2026-03', 500],
      ['emlak_kira', id, '2026-03', 400],
    ])
  })

  it.each<[RentPaymentOptions, TextKey]>([
    [{ rent_period: '2026-13' }, 'errTravel.realEstate_invalid_period'],
    [{ amount_kurus: 0 }, 'errTravel.realEstate_rent_amount_invalid'],
    [{ amount_kurus: 901 }, 'errTravel.realEstate_rent_exceeds_agreed'],
    [{ payment_type: 'cek' }, 'errTravel.payment_cheque_unsupported'],
    [{ pay_kurus: 0 }, 'errTravel.payment_amount_invalid'],
  ])('refuses %j', async (options, refusal) => {
    await expectRefusal(rents.recordPayment(await letFlat(), options), refusal)
  })

  it('needs a let property with a rent', async () => {
    await expectRefusal(
      rents.recordPayment(await letFlat({ transaction_status: 'pasif' }), {}),
      'errTravel.realEstate_not_rented',
    )
    await expectRefusal(
      rents.recordPayment(await letFlat({ rent_amount_kurus: 0 }), {}),
      'errTravel.realEstate_rent_not_defined',
    )
  })

  it('credits a new account with what its tenant paid of the month before', async () => {
    const id = await letFlat()
    await rents.recordPayment(id, { pay_kurus: 400 })
    await rents.recordPayment(id, { rent_period: '2026-02' })
    await properties.update(id, WITH_ACCOUNT)
    await rents.recordPayment(id, {})
    expect(await balanceOf(AYSE)).toBe(0)
    await page.kasa.cancel(1)
    expect(await balanceOf(AYSE)).toBe(400)
  })

  it.each([KEMAL, null])('leaves a former tenant’s months to him when account %s lives there now', async account => {
    const id = await letFlat(WITH_ACCOUNT)
    await rents.recordPayment(id, { pay_kurus: 400 })
    await properties.update(id, { tenant_cari_account_id: account, tenant_name: 'Kemal' })
    for (const rent_period of ['2026-01', '2026-03']) {
      await expectRefusal(
        rents.recordPayment(id, { rent_period, pay_kurus: 400 }),
        'errTravel.realEstate_rent_cari_changed',
      )
    }
    const tenantOf = async (ym: string) => (await rents.monthReport(ym)).rows[0]!.tenant_name
    expect([await tenantOf('2026-01'), await tenantOf('2026-03')]).toEqual(['Ayşe', 'Kemal'])
  })
})

describe('a month before the lease', () => {
  const collect = (id: number, rent_period: string) => rents.recordPayment(id, { rent_period, pay_kurus: 400 })
  const expectFormerTenants = (id: number, rent_period: string) =>
    expectRefusal(collect(id, rent_period), 'errTravel.realEstate_rent_cari_changed')

  it('stays with the former tenant, who had no account or whose debt was written off', async () => {
    const byName = await letFlat()
    await properties.update(byName, { tenant_cari_account_id: KEMAL })
    const writtenOff = await letFlat(WITH_ACCOUNT)
    await properties.update(writtenOff, { transaction_status: 'portfoy' })
    const writtenOffLater = await letFlat(WITH_ACCOUNT)
    await properties.update(writtenOffLater, { tenant_cari_account_id: KEMAL })
    for (const [id] of movements('id')) await page.cari.cancelTransaction(Number(id))
    await properties.update(writtenOff, {
      transaction_status: 'kiralandi',
      tenant_cari_account_id: KEMAL,
      rent_amount_kurus: 900,
    })
    for (const id of [byName, writtenOff, writtenOffLater]) {
      await expectFormerTenants(id, '2026-01')
      await expectFormerTenants(id, '2024-01')
      await collect(id, '2026-03')
    }
  })

  it('is billed to a tenant who is back, but not the one in which another lived there', async () => {
    const id = await letFlat()
    await properties.update(id, { tenant_name: 'Kemal' })
    moveToDay('2026-05-10')
    await properties.update(id, WITH_ACCOUNT)
    await expectFormerTenants(id, '2026-03')
    await collect(id, '2026-02')
    expect(await balanceOf(AYSE)).toBe(500)
  })

  it('is billed to an account whose lease reaches back over its tenant’s shorter name and a slip', async () => {
    const id = await letFlat({ tenant_name: 'A.' })
    for (const account of [KEMAL, AYSE]) await properties.update(id, { tenant_cari_account_id: account })
    await expectFormerTenants(id, '2025-04')
    await properties.update(id, { lease_start_date: '2025-12-01' })
    await collect(id, '2025-04')
    await collect(id, '2026-01')
    expect(await balanceOf(AYSE)).toBe(1000)
  })
})

describe('a change of the rent', () => {
  it.each([1000, 800])('to %i leaves past and collected months at what was agreed for them', async newKurus => {
    const id = await letFlat()
    await rents.recordPayment(id, { rent_period: '2026-01' })
    await properties.update(id, { rent_amount_kurus: newKurus })
    expect(dues()).toEqual([
      ['2025-12', 900],
      ['2026-02', 900],
      ['2026-03', newKurus],
    ])
    await properties.update(id, { rent_amount_kurus: 800 })
    const february = (amount_kurus: number) => rents.recordPayment(id, { rent_period: '2026-02', amount_kurus })
    await expectRefusal(february(850), 'errTravel.realEstate_rent_exceeds_agreed')
    expect(await february(900)).toMatchObject({ paid_kurus: 900 })
  })

  it.each([null, ''])('keeps a month closed whose older receipt names the month %j', async period => {
    const id = await letFlat()
    await rents.recordPayment(id, { payment_date: '2026-02-10' })
    getDatabase().prepare('UPDATE cash_transactions SET rent_period = ?').run(period)
    getDatabase().exec('DELETE FROM real_estate_rent_periods')
    await properties.update(id, { rent_amount_kurus: 1000 })
    expect(await rents.monthReport('2026-02')).toMatchObject({ totalKurus: 900, paidKurus: 900, unpaidCount: 0 })
  })
})

describe.each([AYSE, null])('a rent entered ten times too high for the tenant of account %s', account => {
  const STEPS = {
    collect: (id: number) => rents.recordPayment(id, {}),
    takeBack: () => page.kasa.cancel(1),
    /** It left the month fixed and its debt on the account. */
    takeBackInOlderRelease: () => cancelCashTransaction(1),
    correct: (id: number) => properties.update(id, { rent_amount_kurus: 900 }),
    moveOut: (id: number) => properties.update(id, { transaction_status: 'portfoy' }),
    letAnew: (id: number, lease: PropertyFields) =>
      properties.update(id, { transaction_status: 'kiralandi', ...lease }),
    writeOff: async () => {
      for (const [id] of movements('id')) await page.cari.cancelTransaction(Number(id))
    },
  }

  const books = async () => {
    const { overdue } = await page.rapor.vadeTakibi()
    const reports = await Promise.all(['2025-12', '2026-03', '2026-04'].map(rents.monthReport))
    return {
      balance: await balanceOf(AYSE),
      cash: cashRows(),
      due: overdue.map(item => [item.due_date, item.cari_name, item.amount_kurus, item.source]),
      rents: reports.map(({ totalKurus, paidKurus, unpaidCount }) => [totalKurus, paidKurus, unpaidCount]),
    }
  }

  it.each<[since: string, steps: (keyof typeof STEPS)[]]>([
    ['2026-03-01', ['collect', 'takeBack', 'correct']],
    ['2026-03-01', ['collect', 'correct', 'takeBack']],
    ['2026-03-01', ['collect', 'takeBackInOlderRelease', 'correct']],
    ['2025-12-01', ['collect', 'takeBack', 'moveOut', 'writeOff', 'letAnew']],
    ['2025-12-01', ['collect', 'takeBack', 'correct', 'moveOut', 'letAnew', 'writeOff']],
  ])('since %s leaves no trace after %j', async (lease_start_date, steps) => {
    const tenant = { tenant_cari_account_id: account, tenant_name: 'Ayşe', rent_day: 5 }
    const lease = { ...tenant, rent_amount_kurus: 900, lease_start_date }
    const id = await letFlat({ ...lease, rent_amount_kurus: 9000 })
    for (const step of steps) await STEPS[step](id, lease)
    const corrected = await books()
    await properties.delete(id)
    await letFlat(lease)
    expect(corrected).toEqual(await books())
  })
})

it('a month follows the corrected rent also when its tenant has paid something by account since', async () => {
  const lease = { tenant_cari_account_id: AYSE, lease_start_date: '2026-03-01' }
  const id = await letFlat({ ...lease, rent_amount_kurus: 9000 })
  await rents.recordPayment(id, {})
  const payment = { transaction_type: 'income', transaction_date: TODAY, amount_kurus: 100 } as const
  await page.kasa.createLinked({ ...payment, cari_account_id: AYSE })
  await page.kasa.cancel(1)
  for (const rent_amount_kurus of [900, 90, 950]) {
    await properties.update(id, { rent_amount_kurus, title: 'Loft' })
    const books = [await balanceOf(AYSE), await rents.monthReport()]
    expect(books).toMatchObject([rent_amount_kurus - 100, { totalKurus: rent_amount_kurus }])
  }
})

describe('a tenant who leaves', () => {
  it('owes what remains of the past months on his account, and stays in their reports', async () => {
    const id = await letFlat()
    await rents.recordPayment(id, { rent_period: '2025-12', pay_kurus: 400 })
    await properties.update(id, WITH_ACCOUNT)
    await rents.recordPayment(id, { rent_period: '2026-01', pay_kurus: 100 })
    expect(await rents.exitUnpaid(id)).toEqual({
      count: 2,
      total_kurus: 1400,
      months: ['2025-12', '2026-02'],
      has_cari: true,
    })

    await properties.update(id, { transaction_status: 'portfoy' })
    expect(debts()).toEqual([
      ['debt', AYSE, 900, '2026-01-05'],
      ['debt', AYSE, 500, '2025-12-05'],
      ['debt', AYSE, 900, '2026-02-05'],
    ])
    expect((await rents.monthReport('2025-12')).rows).toMatchObject([
      { tenant_name: 'Ayşe', period_total_kurus: 900, remaining_kurus: 500 },
    ])
    expect((await rents.monthReport('2026-03')).rows).toEqual([])
  })

  it('leaves none of his months to the next one, also after the end of his lease', async () => {
    const id = await letFlat({ ...WITH_ACCOUNT, lease_end_date: '2026-02-28' })
    await properties.update(id, { tenant_cari_account_id: KEMAL })
    await properties.update(id, { transaction_status: 'portfoy' })
    expect([await balanceOf(AYSE), await balanceOf(KEMAL)]).toEqual([2700, 0])
  })

  it('keeps owing his months when the next lease is entered back over them', async () => {
    const id = await letFlat(WITH_ACCOUNT)
    const next = { tenant_cari_account_id: KEMAL, rent_amount_kurus: 1000, lease_start_date: '2026-01-01' }
    await properties.update(id, { transaction_status: 'portfoy' })
    await properties.update(id, { transaction_status: 'kiralandi', ...next })
    expect([await balanceOf(AYSE), dues()]).toEqual([2700, [['2026-03', 1000]]])
  })

  it('leaves his rent to no month of the next tenant', async () => {
    const id = await letFlat()
    await properties.update(id, { rent_amount_kurus: 1000 })
    await properties.update(id, { tenant_name: 'Kemal', rent_amount_kurus: 1200, lease_start_date: '2026-02-01' })
    expect(dues()).toEqual([
      ['2026-02', 1200],
      ['2026-03', 1200],
    ])
  })

  it.each([{ transaction_status: 'portfoy' as const }, { tenant_cari_account_id: KEMAL }])(
    'can go by %j although his account was deleted',
    async change => {
      const id = await letFlat(WITH_ACCOUNT)
      await page.cari.delete(AYSE)
      expect(await rents.exitUnpaid(id)).toMatchObject({ count: 3, has_cari: false })
      await properties.update(id, change)
      expect(movements()).toEqual([])
    },
  )
})

describe('the lists', () => {
  it('follow a lease back eleven months and up to its end', async () => {
    await letFlat({ lease_start_date: '2024-01-01', lease_end_date: '2026-01-15' })
    expect([dues().at(0), dues().at(-1), dues().length]).toEqual([['2025-04', 900], ['2026-01', 900], 10])
    const months = ['2023-12', '2024-01', '2026-01', '2026-02', '2026-1']
    const counts = await Promise.all(months.map(async ym => (await rents.listUnpaid(ym)).length))
    expect(counts).toEqual([0, 1, 1, 0, 0])
  })

  it('begin a lease without a start in the local month of its entry', async () => {
    vi.stubEnv('TZ', 'Europe/Istanbul')
    vi.setSystemTime(new Date('2026-03-01T01:00+03:00'))
    await letFlat({ lease_start_date: null })
    const owed = dues()
    vi.unstubAllEnvs()
    expect(owed).toEqual([['2026-03', 900]])
  })

  it('show each month once in due tracking, by date, a day’s debts first', async () => {
    const nameless = await letFlat({ title: 'Shop', tenant_name: null, lease_start_date: '2026-02-01' })
    const id = await letFlat({ ...WITH_ACCOUNT, lease_start_date: '2026-02-01' })
    await rents.recordPayment(id, { pay_kurus: 400 })
    await rents.recordPayment(nameless, { pay_kurus: 100 })
    const { overdue, totalOverdueKurus } = await page.rapor.vadeTakibi()
    expect(overdue.map(item => [item.id, item.cari_name, item.amount_kurus, item.source])).toEqual([
      ['emlak-1-2026-02', 'Shop', 900, 'emlak_kira'],
      ['emlak-2-2026-02', 'Ayşe', 900, 'emlak_kira'],
      [1, 'Ayşe', 500, undefined],
      ['emlak-1-2026-03', 'Shop', 800, 'emlak_kira'],
    ])
    expect(totalOverdueKurus).toBe(3100)
  })

  it('let a rent day that a short month lacks fall on its last day', async () => {
    for (const rent_day of [31, 30, null]) await letFlat({ title: `Day ${rent_day}`, rent_day })
    await properties.create({ title: 'Sold', transaction_status: 'satildi' })
    moveToDay('2026-04-29')
    expect((await rents.dashboardSummary()).unpaidThisMonth).toBe(1)
    moveToDay('2026-04-30')
    expect(await rents.dashboardSummary()).toEqual({
      total: 4,
      portfoyCount: 0,
      kiraliCount: 3,
      satildiCount: 1,
      monthlyRentKurus: 2700,
      unpaidThisMonth: 3,
    })
    expect((await rents.listDue(30)).map(property => property.rent_day)).toEqual([30, 31])
    expect(await rents.listDue(29)).toEqual([])
    expect((await rents.listUnpaid('')).map(property => property.rent_day)).toEqual([null, 30, 31])
  })
})
