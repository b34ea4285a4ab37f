/*
 * Draws the settings that every printer has, without holding any state: values come in, and each
 * field reports only its own change through `onChange`. The connection mode decides whether an
 * address box or a list of installed printers is shown. The option lists are built once, outside
 * the component, from the shared types and constants.
 */
import {
  type Charset,
  PAPER_WIDTHS,
  type PaperWidth,
  type PrinterSettings,
  type PrinterType,
  TYPES,
} from '../../../shared/api/restoran/printing'
import { useT } from '../../i18n'
import { FormField } from '../../kit/FormField'
import { SelectField, TextField } from '../../kit/fields'
import { Select } from '../../kit/inputs'
import { optionList } from '../../utils/labels'

/** The printers that the system knows; one list serves both cards. */
export interface PrinterList {
  names: string[]
  isLoading: boolean
  /**
   * Called by the button beside the list of names, which stays enabled while loading and only
   * marks itself busy.
   */
  refresh: () => void
}

interface PrinterFieldsProps {
  values: PrinterSettings
  /**
   * Gets just the changed field, so the caller must merge it into the rest. Switching the mode
   * sends nothing but `mode`; the name and the address aren't cleared by it.
   */
  onChange: (changes: Partial<PrinterSettings>) => void
  printers: PrinterList
  exampleAddress: string
}

/**
 * The type argument ties the values to the settings' own modes, so a misspelt one doesn't compile.
 */
const MODE_OPTIONS = optionList<PrinterSettings['mode']>([
  ['windows', 'restoran.printer_mode_windows'],
  ['network', 'restoran.printer_mode_network'],
])
/**
 * The stored value keeps its own case; only the label is put in capitals.
 */
const TYPE_OPTIONS = TYPES.map(type => ({ value: type, label: type.toUpperCase() }))
/**
 * A select works with strings, so the width becomes text here and a number again in `onChange`: 80
 * would go out as "80" and come back as 80. A new width belongs in `PAPER_WIDTHS`, which also
 * feeds the type.
 */
const WIDTH_OPTIONS = PAPER_WIDTHS.map(width => ({ value: String(width), label: `${width} mm` }))
/**
 * The values are what is stored, so they must stay as they are; the wording on the screen belongs
 * to the text keys.
 */
const CHARSET_OPTIONS = optionList<Charset>([
  ['PC857_TURKISH', 'restoran.printer_charset_pc857'],
  ['WPC1254_TURKISH', 'restoran.printer_charset_wpc1254'],
  ['PC852_LATIN2', 'restoran.printer_charset_pc852'],
  ['PC850_MULTILINGUAL', 'restoran.printer_charset_pc850'],
  ['PC858_EURO', 'restoran.printer_charset_pc858'],
  ['WPC1252', 'restoran.printer_charset_wpc1252'],
  ['PC437_USA', 'restoran.printer_charset_pc437'],
])

export function PrinterFields({ values, onChange, printers, exampleAddress }: PrinterFieldsProps) {
  const t = useT()
  // A printer that was uninstalled stays a choice while it is the chosen one.
  const names = values.name.trim() && !printers.names.includes(values.name) ? [values.name] : []
  return (
    <>
      <SelectField
        label={t('restoran.printer_mode')}
        options={MODE_OPTIONS}
        value={values.mode}
        onChange={(mode: PrinterSettings['mode']) => onChange({ mode })}
      />
      {values.mode === 'network' ? (
        <TextField
          label={t('restoran.printer_address')}
          hint={t('restoran.printer_address_hint')}
          placeholder={exampleAddress}
          value={values.address}
          onChange={address => onChange({ address })}
        />
      ) : (
        <FormField label={t('restoran.printer_name')}>
          <Select
            emptyLabel={t('common.select')}
            options={[...names, ...printers.names].map(name => ({ value: name, label: name }))}
            value={values.name}
            onChange={name => onChange({ name })}
          />
          <button type="button" className="btn small" aria-busy={printers.isLoading} onClick={printers.refresh}>
            {t('restoran.printer_refresh')}
          </button>
        </FormField>
      )}
      <SelectField
        label={t('restoran.printer_type')}
        options={TYPE_OPTIONS}
        value={values.type}
        onChange={(type: PrinterType) => onChange({ type })}
      />
      <SelectField
        label={t('restoran.printer_width')}
        options={WIDTH_OPTIONS}
        value={String(values.width)}
        onChange={width => onChange({ width: Number(width) as PaperWidth })}
      />
      <SelectField
        label={t('restoran.printer_charset')}
        options={CHARSET_OPTIONS}
        value={values.charset}
        onChange={(charset: Charset) => onChange({ charset })}
      />
    </>
  )
}
