// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { describe, expect, test, vi } from 'vitest'
import type { KitchenPrinter, KitchenSlipTicket, ReceiptPrinter } from '../../../shared/api/restoran'
import { press, pressInDialog, type } from '../../testing/user'
import { core, line, settle, showEditor, tabOf, useFakeRestaurant } from '../testing'
import { printKitchenSlip } from './kitchenSlips'
import { ReceiptPrinterSettings } from './ReceiptPrinterSettings'
import { UnprintedSlips } from './UnprintedSlips'

vi.mock('../../api', () => import('../../testing/fakeApi'))
useFakeRestaurant()

const { printing } = core
const PRINTER = { mode: 'windows', name: '', address: '', type: 'epson', width: 80, charset: 'PC858_EURO' } as const
const RECEIPT: ReceiptPrinter = { ...PRINTER, name: 'Old POS', footer: '' }
const KITCHEN: KitchenPrinter = { ...PRINTER, auto_print: false }
const DONE = { success: true } as const

describe('the printer cards', () => {
  async function showCards() {
    printing.receiptPrinter.get.mockResolvedValue(RECEIPT)
    printing.kitchenPrinter.get.mockResolvedValue(KITCHEN)
    printing.listPrinters.mockResolvedValue([{ name: 'POS80', isDefault: true }])
    render(<ReceiptPrinterSettings />)
    await screen.findByText('Kitchen Printer')
    return within(screen.getByRole('region', { name: 'Receipt Printer' }))
  }

  test('a test prints only once what is on the screen has been saved', async () => {
    const card = await showCards()
    fireEvent.change(card.getByLabelText('Paper width'), { target: { value: '58' } })
    type('Receipt footer (optional)', ' Bye ')
    printing.receiptPrinter.set.mockRejectedValueOnce(new Error('Printer settings are invalid.'))
    press('Print Test Receipt')
    await card.findByText('Printer settings are invalid.')
    expect(printing.receiptPrinter.set).toHaveBeenCalledWith({ ...RECEIPT, width: 58, footer: ' Bye ' })

    printing.receiptPrinter.set.mockResolvedValue({ ...RECEIPT, width: 58, footer: 'Bye' })
    fireEvent.click(card.getByRole('button', { name: 'Save' }))
    await card.findByText('Printer settings saved.')
    expect(card.getByLabelText<HTMLInputElement>('Receipt footer (optional)').value).toBe('Bye')
    expect(printing.receiptPrinter.test).not.toHaveBeenCalled()

    let finishPrinting = () => {}
    printing.receiptPrinter.test.mockReturnValue(new Promise(resolve => (finishPrinting = () => resolve(DONE))))
    press('Print Test Receipt')
    await card.findByRole('button', { name: 'Print Test Receipt', busy: true })
    finishPrinting()
    await card.findByText('Test receipt sent to printer.')
    await waitFor(() => expect(document.activeElement?.textContent).toBe('Print Test Receipt'))
  })

  test('an uninstalled printer stays the choice, also when the list cannot be read', async () => {
    const card = await showCards()
    const choices = () => [...card.getByLabelText<HTMLSelectElement>('Printer').options].map(option => option.text)
    expect(choices()).toEqual(['Select', 'Old POS', 'POS80'])
    printing.listPrinters.mockRejectedValue(new Error(''))
    fireEvent.click(screen.getAllByRole('button', { name: 'Refresh List' })[1]!)
    await card.findByText(/^Could not read the printer list/)
    expect(choices()).toEqual(['Select', 'Old POS'])
  })
})

describe('in the editor', () => {
  const ticket = {
    tab_id: 7,
    table_no: '4',
    items: [{ id: 1, product_name: 'Kebab', quantity_milliunit: 1000 }],
  } as KitchenSlipTicket

  async function send(auto_print: boolean, sent = ticket) {
    core.lines.sendToKitchen.mockResolvedValue(sent)
    printing.kitchenPrinter.get.mockResolvedValue({ ...KITCHEN, auto_print })
    await showEditor(tabOf([line(1, 'Kebab', 320_00)]))
    press(/^Send to Kitchen/)
    await settle()
  }

  test('without automatic printing a slip waits for its button', async () => {
    await send(false)
    expect(printing.printKitchenSlip).not.toHaveBeenCalled()
    pressInDialog('Print Order')
    await settle()
    expect(printing.printKitchenSlip.mock.calls).toEqual([[ticket]])
  })

  test('an automatic print that fails after the dialog was closed still offers the retry, until it succeeds', async () => {
    let fail!: (failure: Error) => void
    printing.printKitchenSlip.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)))
    await send(true)
    pressInDialog('Print Order')
    pressInDialog('OK')
    fail(new Error('No paper.'))
    await screen.findByText(/slip could not be printed: No paper\. Check the printer/)

    press('Print Order')
    await screen.findByText('Sent to printer.')
    expect(printing.printKitchenSlip.mock.calls).toEqual([[ticket], [ticket]])
    expect(screen.queryByText('Print Order')).toBeNull()
  })

  test('slips that fail after their tabs were left are announced until each is printed or given up', async () => {
    const failures: ((failure: Error) => void)[] = []
    printing.printKitchenSlip.mockImplementation(() => new Promise((_, reject) => failures.push(reject)))
    const other = { ...ticket, tab_id: 8, table_no: '5' }
    for (const sent of [ticket, other]) {
      await send(true, sent)
      cleanup()
    }
    const heading = render(<h1 tabIndex={-1}>Cash Book</h1>).getByRole('heading')
    render(<UnprintedSlips focusAfter={{ current: heading }} />)
    expect(screen.queryByRole('alert')).toBeNull()
    for (const fail of failures) fail(new Error('No paper.'))
    await settle()

    press('Order slip not printed Table: 4, 5')
    printing.printKitchenSlip.mockRejectedValueOnce(new Error('Cover open.')).mockResolvedValue(DONE)
    pressInDialog('Print Order')
    await screen.findByText(/could not be printed: Cover open\./)
    pressInDialog('Print Order')
    await screen.findByText('Kitchen/Bar Ticket: 5')
    pressInDialog("Don't Print")
    expect(document.body.textContent).toBe('Cash Book')
    await waitFor(() => expect(document.activeElement).toBe(heading))
    expect(printing.printKitchenSlip.mock.calls.flat()).toEqual([ticket, other, ticket, ticket])
  })

  test('the notice of a slip follows its guests to their table, and goes with the last dish', async () => {
    vi.useFakeTimers()
    printing.printKitchenSlip.mockRejectedValue(new Error('No paper.'))
    await expect(printKitchenSlip(ticket)).rejects.toThrow('No paper.')
    render(<UnprintedSlips focusAfter={{ current: null }} />)
    core.lines.getSent.mockResolvedValueOnce({ ...ticket, table_no: '9' }).mockResolvedValue({ ...ticket, items: [] })
    await act(() => vi.advanceTimersByTimeAsync(5_000))
    screen.getByRole('button', { name: 'Order slip not printed Table: 9' })
    await act(() => vi.advanceTimersByTimeAsync(5_000))
    expect(screen.queryByRole('alert')).toBeNull()
    vi.useRealTimers()
  })

  test('money is taken while the printer is still at work on the bill', async () => {
    printing.printReceipt.mockReturnValue(new Promise(() => {}))
    await showEditor(tabOf([line(1, 'Kebab', 320_00)]))
    press('Print Receipt')
    press('Close Tab')
    await screen.findByRole('dialog', { name: 'Close Tab: 4' })
  })

  test("a closed tab's receipt is previewed, and printed once from there", async () => {
    printing.previewReceipt.mockResolvedValue({ text: 'TOTAL $320.00' })
    await showEditor(tabOf([line(1, 'Kebab', 320_00, { is_paid: true })], { status: 'closed' }))
    press('Receipt Preview')
    await screen.findByText('TOTAL $320.00')
    pressInDialog('Print Receipt')
    pressInDialog('Print Receipt')
    await within(screen.getByRole('dialog')).findByText('Sent to printer.')
    expect(printing.printReceipt.mock.calls).toEqual([[7]])
  })
})
