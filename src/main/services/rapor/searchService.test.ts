/*
 * Searches through the page interface in a test database whose rows are inserted directly, which
 * allows blanks, deleted rows and odd names. The first case covers the groups and how a record is
 * titled; the later ones use accounts alone to check ranking, Turkish letters, special characters
 * and the limit of five.
 */
import { expect, test } from 'vitest'
import { getDatabase } from '../../database/db'
import { insertRow } from '../../database/rows'
import { useTestDatabase } from '../../testing/testDatabase'
import { page } from '../../wholeBooks/page'

useTestDatabase()

/**
 * One line holds type, id, title, subtitle and target in this order, so an empty subtitle shows as
 * two bars in a row.
 */
const found = async (query: string) => (await page.rapor.search(query)).map(result => Object.values(result).join('|'))
const titles = async (query: string) => (await page.rapor.search(query)).map(result => result.title)
const addAccounts = (...names: string[]) => {
  for (const name of names) insertRow('cari_accounts', { name, account_type: 'customer' })
}

test('every group names its records by what they have, and keeps out what is gone', async () => {
  const check = { check_type: 'received', amount_kurus: 1, issue_date: '2025-01-01' }
  const sale = { payment_type: 'cash', sale_date: '2025-03-01' }
  const stay = { check_in_date: '2025-06-01', check_out_date: '2025-06-02' }
  // Blank fields force the titles to fall back. The service 'Ege salad' and the closed tab must
  // stay out, and so must SAT-3, whose account alone has the word in its name. Passive and
  // cancelled records are still found.
  const records = {
    cari_accounts: [{ name: 'Ege Gıda', account_type: 'customer', phone: '', tax_number: '123', is_active: 0 }],
    checks: [
      { ...check, due_date: '2025-01-01', bank_name: 'Ege Bank' },
      { ...check, due_date: '2025-02-01', check_no: '', drawer: 'Ege', bank_name: 'Bank' },
      { ...check, due_date: '2025-03-01', check_no: '77', drawer: 'Ege', bank_name: 'Bank', status: 'bounced' },
    ],
    products: [
      { name: 'Oil', barcode: 'EGE1', is_active: 0 },
      { name: 'Ege salad', is_service: 1 },
    ],
    sales: [
      { ...sale, sale_no: 'SAT-1', description: 'to Ege', cari_account_id: 1, is_cancelled: 1 },
      { ...sale, description: 'Ege' },
      { ...sale, sale_no: 'SAT-3', cari_account_id: 1 },
    ],
    purchases: [{ payment_type: 'cash', purchase_date: '2025-04-01', purchase_no: 'EGE-9' }],
    tours: [{ name: 'Ege later' }, { name: 'Ege tour', start_date: '2025-05-01' }],
    hotel_reservations: [{ ...stay, hotel_name: 'Ege Palas' }],
    visa_applications: [{ applicant_name: 'Can Ege', country: 'Italy', application_date: '2025-07-01' }],
    real_estate_properties: [{ title: 'Flat', property_type: 'daire', address: 'Ege St. 1' }],
    open_tabs: [
      { table_no: 'Ege 1', opened_at: '2025-08-01T10:00' },
      { table_no: 'Ege 2', opened_at: '2025-08-01T11:00', status: 'closed' },
    ],
  }
  // Accounts are inserted first, so the account with id 1 exists when the sales refer to it.
  for (const [table, rows] of Object.entries(records)) for (const row of rows) insertRow(table, row)

  // Sales 1 and 2 share a date, so the higher id leads. The tour without a start date comes after
  // the dated one.
  expect(await found('ege')).toEqual([
    'cari|1|Ege Gıda|123|cari',
    'check|3|77|Ege|cek',
    'check|2|Ege|Bank|cek',
    'check|1|#1|Ege Bank|cek',
    'product|1|Oil|EGE1|stok',
    'sale|2|#2|2025-03-01|satis',
    'sale|1|SAT-1|2025-03-01 · Ege Gıda|satis',
    'purchase|1|EGE-9|2025-04-01|alis',
    'tour|2|Ege tour|2025-05-01|turizm',
    'tour|1|Ege later||turizm',
    'hotel|1|Ege Palas|2025-06-01|turizm',
    'visa|1|Can Ege|Italy|turizm',
    'property|1|Flat|Ege St. 1|emlak',
    'tab|1|Ege 1|2025-08-01T10:00|restoran',
  ])
  for (const table of Object.keys(records)) getDatabase().exec(`UPDATE ${table} SET is_deleted = 1`)
  expect(await found('ege')).toEqual([])
})

test('names that begin with the text come first, also where more hold it than are shown', async () => {
  addAccounts('A. Ay', 'B. Ay', 'C. Ay', 'D. Ay', 'E. Ay', 'İnci Ay', 'Ayşe', 'AYLİN')
  // Eight names hold the text and five are shown. The two that begin with it would be lost if the
  // ranking came after the cut.
  expect(await titles('ay')).toEqual(['AYLİN', 'Ayşe', 'A. Ay', 'B. Ay', 'C. Ay'])
})

// The dotted and dotless i count as one letter. Percent sign, underscore and backslash stand for
// themselves: as a wildcard, '50%' would also find '500 g', and 'a_b' would find 'a-b'. The last
// query is longer than the stored name and still finds it, because its tail is cut off before the
// search.
test.each([
  ['istanbul', ['Istanbul', 'İSTANBUL']],
  ['İSTANBUL', ['Istanbul', 'İSTANBUL']],
  ['ıstanbul', ['Istanbul', 'İSTANBUL']],
  ['ÇÖP', ['çöp']],
  ['50%', ['50% off']],
  ['a_b', ['a_b']],
  ['a\\b', ['a\\b']],
  ["' OR 1 --", []],
  [' a ', []],
  [`${'x'.repeat(99)} and more`, ['x'.repeat(99)]],
])('%s finds %j', async (query, names) => {
  addAccounts('İSTANBUL', 'Istanbul', 'çöp', '50% off', '500 g', 'a_b', 'a\\b', 'ab', 'a-b', 'x'.repeat(99))
  expect(await titles(query)).toEqual(names)
})

test('a group gives its first five, in the order of the stored texts', async () => {
  addAccounts('f Ltd', 'a Ltd', 'b Ltd', 'c Ltd', 'd Ltd', 'Z Ltd')
  // Capitals sort before small letters in the stored order, so Z leads and 'f Ltd' is the sixth,
  // which is dropped.
  expect(await titles('ltd')).toEqual(['Z Ltd', 'a Ltd', 'b Ltd', 'c Ltd', 'd Ltd'])
})
