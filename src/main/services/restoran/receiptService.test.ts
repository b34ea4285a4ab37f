/*
 * Drives receipts and kitchen slips from the page's calls down to the bytes that reach a printer.
 * The tests build tabs through those calls and compare the preview's text, or the jobs that a
 * network printer of the test has collected. The clock stands still at a fixed minute, so dates on
 * slips can be compared as text. The last two tests turn to the cleaning of tickets and to the
 * printing errors of Windows.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { pretendWindows } from '../../../desktop/testSystem'
import { api } from '../../../shared/api'
import type { KitchenSlipTicket } from '../../../shared/api/restoran'
import { setLanguage, t } from '../../i18n'
import { expectRefusal } from '../../testing/checks'
import { networkPrinter } from '../../testing/networkPrinter'
import { ask } from '../../testing/ownPage'
import { deposit, discounts, lines, page, payments, tabs, tabWith, useRestaurant } from '../../testing/restaurant'
import { setCompany } from '../settings/companySettings'
import { setCurrency } from '../settings/currencySettings'
import { setSetting } from '../settings/settingsStore'
import { sanitizeTicket } from './print/ticket'

const { printing } = page.restoran
const { receiptPrinter, kitchenPrinter } = printing

useRestaurant()
// Only Date is faked; real timers keep running, so sockets and waits work as usual. Months count
// from 0: this is 5 March 2026, 09:07, local time.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 5, 9, 7) }))
afterEach(() => void vi.useRealTimers())

/** The lines of a job for an Epson, whose commands have three bytes each, but for the reset at the end. */
function printedLines(job: Buffer | undefined): string[] {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they begin the commands
  const text = job!.toString('latin1').replace(/[\x1b\x1d]..?/gs, '')
  return text.trimEnd().split('\n')
}

describe('the settings', () => {
  test("whatever is stored reads as something allowed, with the language's code page", async () => {
    // setSetting goes round the checks that set makes, so values can be stored here that set would
    // refuse.
    for (const key of ['receipt_printer_mode', 'receipt_printer_type', 'receipt_charset']) setSetting(key, 'x')
    setSetting('receipt_paper_width', '70')
    const defaults = { mode: 'windows', name: '', address: '', type: 'epson', width: 80 }
    expect(await receiptPrinter.get()).toEqual({ ...defaults, charset: 'PC858_EURO', footer: '' })
    setLanguage('tr')
    expect(await kitchenPrinter.get()).toEqual({ ...defaults, charset: 'PC857_TURKISH', auto_print: false })
  })

  test('changes are laid over the stored ones of their own printer, trimmed', async () => {
    // The tab inside the name stays while the outer blanks go, and a footer of blanks becomes an
    // empty one. The later call with an address alone must leave name and width as they are.
    await receiptPrinter.set({ name: ' POS\t80 ', width: 58, footer: '  ' })
    await kitchenPrinter.set({ name: 'Grill', auto_print: true })
    expect(await receiptPrinter.set({ address: ' kitchen-printer:9101 ' })).toMatchObject({
      name: 'POS\t80',
      address: 'kitchen-printer:9101',
      width: 58,
      footer: '',
    })
    expect(await kitchenPrinter.get()).toMatchObject({ name: 'Grill', address: '', width: 80, auto_print: true })
  })

  test('what breaks a rule is refused, and nothing is stored', async () => {
    const invalid: object[] = [
      { mode: 'usb' },
      { type: 'x' },
      { width: 70 },
      { charset: 'UTF8' },
      { auto_print: 'true' },
    ]
    for (const changes of [...invalid, { name: 'x'.repeat(121) }, { name: 'a\x1b' }, { name: null }]) {
      await expectRefusal(
        kitchenPrinter.set({ address: '/', ...changes } as object),
        'restoran.print_err_invalid_settings',
      )
    }
    // Ports end at 65535, so 0 and 65536 lie just outside the range. A scheme, a blank and a bare
    // IPv6 address are refused too.
    for (const address of ['  ', 'a:0', 'a:65536', 'tcp://a', 'a b', '::1']) {
      await expectRefusal(receiptPrinter.set({ name: 'POS', address }), 'restoran.print_err_invalid_address')
    }
  })
})

test('the receipt shows discounts, comps, VAT and what is paid; the printer gets the same lines', async () => {
  const printer = await networkPrinter()
  await receiptPrinter.set({ ...printer.settings, width: 58, footer: 'Thank you\nCome again' })
  setCompany({ name: 'Lokanta', address: 'Harbour Street 1', phone: '555 01' })
  setCurrency({ symbol: '€', code: 'EUR' })
  await page.app.vat.setEnabled(true)
  // The sums to expect: 2.5 x 440.00 = 1,100.00, less 12.5% leaves 962.50, and the 10% VAT inside
  // that is 962.50 x 10 / 110 = 87.50. The tea is given away and the soup has 5.00 off, so the
  // total is 962.50 + 80.00 = 1,042.50.
  const { id, items } = await tabWith(
    'Table 7',
    { name: 'Kebab', price_kurus: 440_00, units: 2.5, vat_rate: 10 },
    { name: 'Tea', price_kurus: 15_00, vat_rate: 0 },
    { name: 'Soup', price_kurus: 85_00, vat_rate: 0 },
  )
  await tabs.setInfo(id, { guest_count: 2, notes: 'Window' })
  await lines.setNote(items[0]!.id, 'well done and without any onions')
  // Percentages are given in hundredths: 1250 is 12.5%.
  await discounts.setOnLine(items[0]!.id, { type: 'percent', value: 1250 })
  await discounts.compLine(items[1]!.id)
  await discounts.setOnLine(items[2]!.id, { type: 'amount', value: 5_00 })
  // A cancelled deposit must leave no trace: the receipt lists the 42.50 as its sole payment.
  await payments.cancelDeposit((await deposit(id, 1_00)).payment_id)
  await deposit(id, 42_50)

  const { text } = await printing.previewReceipt(id)
  expect(`\n${text}`).toBe(`
            Lokanta
        Harbour Street 1
             555 01
--------------------------------
            RECEIPT
Table 7
Date: 05.03.2026 09:07
Guests: 2
Note: Window
--------------------------------
Kebab
  2.5 x EUR 440.00  EUR 1,100.00
  Note: well done and without
  any onions
  Discount 12.5%     -EUR 137.50
Tea
  1 x EUR 15.00        EUR 15.00
  COMPLIMENTARY       -EUR 15.00
Soup
  1 x EUR 85.00        EUR 85.00
  Discount             -EUR 5.00
--------------------------------
Subtotal            EUR 1,200.00
Discount             -EUR 142.50
Complimentary         -EUR 15.00
TOTAL               EUR 1,042.50
VAT included           EUR 87.50
  Deposit (Cash)       EUR 42.50
Paid                   EUR 42.50
Remaining           EUR 1,000.00

           Thank you
           Come again
     NOT A FISCAL DOCUMENT`)

  await printing.printReceipt(id)
  // The two may differ in the blanks around a line, but not in those between a label and its
  // amount.
  const trimmed = (lines: string[]) => lines.map(line => line.trim())
  expect(trimmed(printedLines(printer.jobs[0]))).toEqual(trimmed(text.split('\n')))
})

test('a plain receipt has its total alone, and its preview needs no printer', async () => {
  setLanguage('tr')
  const { id } = await tabWith('3', 1_234_56)
  const { text } = await printing.previewReceipt(id)
  // The total follows the rule at once, with no subtotal, VAT or payment between. TOPLAM and the
  // padded amount fill 6 + 42 = 48 characters, the width of 80 mm paper.
  expect(text.split('\n').slice(-4, -1)).toEqual(['-'.repeat(48), `TOPLAM${'1.234,56 TL'.padStart(42)}`, ''])
  // The printer is checked before the tab is looked up, so the same unknown tab gets two different
  // answers.
  await expectRefusal(printing.printReceipt(999), 'restoran.print_err_not_configured')
  await expectRefusal(printing.previewReceipt(999), 'restoran.err_tab_not_found')
})

test.each(['tr', 'en'] as const)('no line of a receipt is wider than 58 mm paper: %s', async language => {
  setLanguage(language)
  await receiptPrinter.set({ width: 58 })
  // 112.5 x 1,450.00 makes 163,125.00. In Turkish the quantity with its price takes 21 characters
  // and the amount 13, more than the 32 of one line.
  const { id } = await tabWith('3', { name: 'Kuzu but', price_kurus: 1_450_00, units: 112.5 })
  for (const payment_type of ['cash', 'card', 'transfer', 'other'] as const)
    await deposit(id, 1_234_50, { payment_type })
  const printed = (await printing.previewReceipt(id)).text.split('\n')
  expect(printed.filter(line => line.length > 32)).toEqual([])
  // The four deposits add up to 4,938.00, so a line that ends in 1,234.50 can only be one of them.
  expect(printed.filter(line => line.endsWith(language === 'tr' ? ' 1.234,50 TL' : ' $1,234.50'))).toHaveLength(4)
})

test("a kitchen slip goes to the receipt printer, at that one's width, until the kitchen has its own", async () => {
  const [desk, kitchen] = [await networkPrinter(), await networkPrinter()]
  await receiptPrinter.set({ ...desk.settings, width: 58 })
  // Stored past the checks. An address that can't be used counts as no printer of the kitchen's
  // own, so the first slip goes to the desk.
  setSetting('kitchen_printer_mode', 'network')
  setSetting('kitchen_printer_address', 'no address')
  const { id, items } = await tabWith('Tablet', { name: 'Lentil Soup', price_kurus: 85_00, units: 2 })
  await lines.setNote(items[0]!.id, 'no onion\nno salt\x1b@\x1dV')
  const ticket = await lines.sendToKitchen(id)

  await printing.printKitchenSlip(ticket)
  await kitchenPrinter.set(kitchen.settings)
  await printing.printKitchenSlip(ticket)
  await kitchenPrinter.test()

  const slip = (rule: string) => [
    ...['ORDER', 'Table: Tablet', 'Date: 05.03.2026 09:07', rule],
    ...['2 x Lentil Soup', '  Note: no onion', '  no salt@V', rule],
  ]
  expect(desk.jobs.map(printedLines)).toEqual([slip('-'.repeat(32))])
  expect(kitchen.jobs.map(printedLines)).toEqual([slip('-'.repeat(48)), expect.arrayContaining(['TEST PRINT'])])
})

test('a kitchen slip that is printed late shows its order as it stands by then', async () => {
  const printer = await networkPrinter()
  await kitchenPrinter.set(printer.settings)
  const { id } = await tabWith('4', { name: 'Soup', price_kurus: 85_00, units: 3 }, { name: 'Tea', price_kurus: 20_00 })
  const ticket = await lines.sendToKitchen(id)
  const [soup, tea] = ticket.items
  // The clock doesn't move by itself, so without this step both orders would carry the same moment
  // of sending. The kebab has to stay off the soup's slip even after the tabs are merged.
  vi.setSystemTime(Date.now() + 60_000)
  const other = await tabWith('5', { name: 'Kebab', price_kurus: 320_00 })
  await lines.sendToKitchen(other.id)

  await lines.setQuantity(soup!.id, 2000)
  await lines.setNote(soup!.id, 'hot')
  // Giving away one of the two soups splits the line, hence two rows of "1 x Soup", each with the
  // note.
  await discounts.compLine(soup!.id, { quantity_milliunit: 1000 })
  await tabs.merge(id, other.id)
  await tabs.move(other.id, '9')
  await lines.remove(tea!.id)
  await payments.closeTab(other.id, { payment_type: 'cash' })
  await printing.printKitchenSlip(ticket)
  const slip = printedLines(printer.jobs[0])
  expect(slip.slice(1, 2)).toEqual(['Table: 9'])
  expect(slip.slice(4, -1)).toEqual(['1 x Soup', '  Note: hot', '1 x Soup', '  Note: hot'])

  const left = await tabWith('6', { name: 'Salad', price_kurus: 90_00 })
  const given = await tabWith('7', { name: 'Fish', price_kurus: 410_00 })
  const [leftTicket, givenTicket] = [await lines.sendToKitchen(left.id), await lines.sendToKitchen(given.id)]
  await lines.remove(leftTicket.items[0]!.id)
  await tabs.discardEmpty(left.id)
  await tabs.cancel(given.id)
  await expectRefusal(printing.printKitchenSlip(leftTicket), 'restoran.print_err_nothing')
  await expectRefusal(printing.printKitchenSlip(givenTicket), 'restoran.print_err_nothing')

  // Restored books may have another tab under the number of this one.
  await printing.printKitchenSlip({ ...leftTicket, sent_at: '2026-03-05T08:00:00.000Z' })
  // This is only the second job, so the two refused slips sent nothing. With another moment of
  // sending, the ticket is printed from its own contents, though its line was removed.
  expect(printedLines(printer.jobs[1])).toEqual(expect.arrayContaining(['Table: 6', '1 x Salad']))
})

test('a ticket is cut down to what a slip can hold', () => {
  const item = { product_name: '🍕'.repeat(130), quantity_milliunit: '500', item_note: ' \n' }
  const broken = [null, 'soup', { quantity_milliunit: 1 }, { product_name: 'Tea', quantity_milliunit: 'many' }]
  // The unreadable items are dropped before the list is cut to 200: cutting the 4 + 250 first
  // would leave 196.
  const items = [...broken, ...Array(250).fill(item)]
  expect(sanitizeTicket({ table_no: 7, guest_count: 100, notes: 5, items })).toEqual({
    table_no: '7',
    guest_count: null,
    notes: null,
    items: Array(200).fill({ product_name: '🍕'.repeat(120), quantity_milliunit: 500, item_note: null }),
  })
  expect(() => sanitizeTicket({ items: broken })).toThrow(t('restoran.print_err_nothing'))
  expect(() => sanitizeTicket({} as KitchenSlipTicket)).toThrow(t('restoran.print_err_nothing'))
})

// pretendWindows gets a shell command here, so the test is skipped on Windows itself. Failures
// with a known code name the printer without its server, while a slash within a plain name stays.
// Others are passed on as they are.
test.skipIf(process.platform === 'win32').each([
  ['\\\\KASA\\POS80', 'OpenPrinter failed (1801)', /^Printer “POS80” was not found/],
  ['http://kasa:631/POS80', 'StartDocPrinter failed (5)', /^Access to printer “POS80” was denied/],
  ['Bar/Grill', 'OpenPrinter failed (1802)', /^Printer “Bar\/Grill” was not found/],
  ['POS80', 'WritePrinter failed (15)', /^Could not print: WritePrinter failed \(15\)$/],
])('the page reads why %s failed with "%s"', async (name, failure, message) => {
  pretendWindows(`echo '${failure}' >&2; exit 1`)
  await receiptPrinter.set({ name })
  await expect(ask(api.restoran.printing.receiptPrinter.test)).rejects.toThrow(message)
  // Now the program itself can't be started, and the message gives just the error code, without a
  // path.
  vi.stubEnv('SystemRoot', '/tmp/nowhere')
  await expect(ask(api.restoran.printing.receiptPrinter.test)).rejects.toThrow(/^Could not print: ENOENT$/)
})
