import { describe, expect, it } from 'vitest'
import { setLanguage, t } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { createCariAccount, getCariBalance, softDeleteCariAccount } from '../cari/cariService'
import { createCashAccount, deactivateCashAccount } from './cashAccountService'
import { listCashTransactions } from './cashService'
import { computeDueMonths } from './dueMonths'
import {
  createTemplate,
  deleteTemplate,
  generateFromTemplates,
  getPendingTemplates,
  getTemplateById,
  listTemplates,
  setTemplateActive,
  updateTemplate,
} from './recurringService'

useTestDatabase()
setLanguage('en')

const RENT = { name: 'Kira', transaction_type: 'expense', amount_kurus: 25_000, day_of_month: 31 } as const
const posted = () =>
  listCashTransactions()
    .map(row => [row.transaction_date, row.transaction_type, row.amount_kurus, row.description])
    .reverse()

it.each([
  [10, null, '2025-03-15', ['2025-03-10'], false],
  [20, null, '2025-03-15', [], false],
  [31, '2025-01', '2025-02-27', [], false],
  [31, '2025-01', '2025-02-28', ['2025-02-28'], false],
  [31, '2024-01', '2024-02-29', ['2024-02-29'], false],
  [31, '2025-03', '2025-04-30', ['2025-04-30'], false],
  [5, '2024-12', '2025-03-10', ['2025-01-05', '2025-02-05', '2025-03-05'], false],
  [20, '2024-09', '2025-01-15', ['2024-11-20', '2024-12-20'], true],
  [15, '2025-03', '2025-03-31', [], false],
])('day %i, last posted %s, on %s: due %j', (day_of_month, last_generated_month, today, dates, truncated) => {
  const due = computeDueMonths({ day_of_month, last_generated_month }, today)
  expect(due.dueMonths.map(({ date }) => date)).toEqual(dates)
  expect(due.truncated).toBe(truncated)
})

describe('posting', () => {
  it('catches up the missed months once, also when asked twice', () => {
    const bank = createCashAccount({ name: 'Banka', account_type: 'banka' }).id
    const { id } = createTemplate({ ...RENT, cash_account_id: bank })
    expect(generateFromTemplates([id, id, 1.5], '2025-01-31')).toMatchObject({ created: 1, skipped: 0 })
    updateTemplate(id, { amount_kurus: 30_000, description: 'Dükkan kirası' })
    expect(getPendingTemplates('2025-03-31')).toMatchObject([{ id, truncated: false, due_months: [{}, {}] }])
    expect(generateFromTemplates([id], '2025-03-31')).toMatchObject({ created: 2, errors: [] })
    expect(generateFromTemplates([id], '2025-03-31')).toEqual({
      success: true,
      created: 0,
      skipped: 1,
      items: [],
      errors: [],
    })
    expect(posted()).toEqual([
      ['2025-01-31', 'expense', 25_000, 'Kira'],
      ['2025-02-28', 'expense', 30_000, 'Dükkan kirası'],
      ['2025-03-31', 'expense', 30_000, 'Dükkan kirası'],
    ])
    expect(listCashTransactions().map(row => row.cash_account_id)).toEqual([bank, bank, bank])
  })

  it('posts none of a failing template and all of the others', () => {
    const cari = createCariAccount({ name: 'Mülk Sahibi' }).id
    const account = createCashAccount({ name: 'Eski' }).id
    const [linked, closed, plain] = [
      createTemplate({ ...RENT, cari_account_id: cari }),
      createTemplate({ ...RENT, name: 'Elektrik', cash_account_id: account }),
      createTemplate({ ...RENT, name: 'Su' }),
    ].map(template => template.id) as [number, number, number]
    generateFromTemplates([linked], '2025-01-31')
    expect(getCariBalance(cari).netKurus).toBe(25_000)
    softDeleteCariAccount(cari)
    deactivateCashAccount(account)
    expect(updateTemplate(closed, { name: 'Elektrik faturası' }).cash_account_id).toBe(account)

    const result = generateFromTemplates([linked, closed, plain], '2025-03-31')
    expect(result).toMatchObject({ created: 1, skipped: 0, items: [{ template_id: plain, month: '2025-03' }] })
    expect(result.errors).toEqual([
      {
        template_id: linked,
        message: t('recurring.err_generate_failed', { name: 'Kira', message: t('errCore.kasa_cari_not_found') }),
      },
      {
        template_id: closed,
        message: t('recurring.err_generate_failed', {
          name: 'Elektrik faturası',
          message: t('recurring.err_cash_account_invalid'),
        }),
      },
    ])
    expect(posted()).toHaveLength(2)
    expect(getTemplateById(linked)?.last_generated_month).toBe('2025-01')
  })
})

it('hides deleted templates and offers only active ones for posting', () => {
  const [first, second] = [createTemplate(RENT).id, createTemplate({ ...RENT, day_of_month: 1 }).id]
  setTemplateActive(first, false)
  expect(getPendingTemplates('2025-01-31').map(({ id }) => id)).toEqual([second])
  expect(listTemplates({ is_active: false }).map(({ id }) => id)).toEqual([first])
  deleteTemplate(second)
  expect(listTemplates().map(({ id }) => id)).toEqual([first])
  expect(generateFromTemplates([first, second], '2025-01-31')).toMatchObject({ created: 0, skipped: 2 })
})

it.each([
  [{ name: ' ' }, 'recurring.err_name_required'],
  [{ transaction_type: 'gift' }, 'recurring.err_type_invalid'],
  [{ amount_kurus: 0 }, 'recurring.err_amount_invalid'],
  [{ day_of_month: 32 }, 'recurring.err_day_invalid'],
  [{ payment_type: 'cek' }, 'recurring.err_payment_type_invalid'],
  [{ cash_account_id: 99 }, 'recurring.err_cash_account_invalid'],
  [{ cari_account_id: 99 }, 'recurring.err_cari_not_found'],
] as const)('refuses %j', (fields, key) => {
  const { id } = createTemplate(RENT)
  expect(() => createTemplate({ ...RENT, ...fields } as never)).toThrow(t(key))
  expect(() => updateTemplate(id, fields as never)).toThrow(t(key))
  expect(getTemplateById(id)).toMatchObject(RENT)
})
