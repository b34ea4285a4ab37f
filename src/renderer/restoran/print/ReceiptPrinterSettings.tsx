import { MAX_PRINTER_TEXT_LENGTH } from '../../../shared/api/restoran/printing'
import { api } from '../../api'
import { useT } from '../../i18n'
import { CheckField, TextField } from '../../kit/fields'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { useRequest } from '../../kit/useRequest'
import { PrinterCard } from './PrinterCard'
import type { PrinterList } from './PrinterFields'

/** The printer at the cashier, and under it the kitchen's. */
export function ReceiptPrinterSettings() {
  const t = useT()
  const { receiptPrinter, listPrinters } = api.restoran.printing
  const stored = useRequest(receiptPrinter.get, [], 'restoran.load_error')
  const list = useRequest(listPrinters, [], 'restoran.printers_load_error')
  if (!stored.data) return stored.error ? <MessageLine error={stored.error} /> : <Loading />

  const names = list.error ? [] : (list.data ?? []).map(printer => printer.name)
  const printers = { names, isLoading: list.isLoading, refresh: list.reload }
  return (
    <div className="stack">
      <PrinterCard
        stored={stored.data}
        requests={receiptPrinter}
        texts={{
          title: 'restoran.printer_title',
          hint: 'restoran.printer_hint',
          saved: 'restoran.printer_saved',
          test: 'restoran.test_print',
          testSent: 'restoran.test_print_sent',
        }}
        exampleAddress="192.168.1.50"
        printers={printers}
        notice={() => <MessageLine error={list.isLoading ? '' : list.error} />}
      >
        {form => (
          <TextField
            {...form.field('footer')}
            label={t('restoran.printer_footer')}
            placeholder={t('restoran.printer_footer_placeholder')}
            maxLength={MAX_PRINTER_TEXT_LENGTH}
          />
        )}
      </PrinterCard>
      <KitchenPrinterSettings printers={printers} />
    </div>
  )
}

function KitchenPrinterSettings({ printers }: { printers: PrinterList }) {
  const t = useT()
  const { kitchenPrinter } = api.restoran.printing
  const stored = useRequest(kitchenPrinter.get, [], 'restoran.load_error')
  if (!stored.data) return stored.error ? <MessageLine error={stored.error} /> : <Loading />

  return (
    <PrinterCard
      stored={stored.data}
      requests={kitchenPrinter}
      texts={{
        title: 'restoran.kitchen_printer_title',
        hint: 'restoran.kitchen_printer_hint',
        saved: 'restoran.kitchen_printer_saved',
        test: 'restoran.kitchen_printer_test',
        testSent: 'restoran.kitchen_printer_test_sent',
      }}
      exampleAddress="192.168.1.51"
      printers={printers}
      notice={({ mode, name, address }) => (
        // It keeps its line, so that no field moves under the first typed character.
        <p className="hint">
          {(mode === 'network' ? address.trim() : name) ? '\u00a0' : t('restoran.kitchen_printer_fallback')}
        </p>
      )}
    >
      {form => (
        <div className="wide">
          <CheckField {...form.field('auto_print')} label={t('restoran.kitchen_printer_auto_print')} />
        </div>
      )}
    </PrinterCard>
  )
}
