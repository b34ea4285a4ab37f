import { foldText } from '../../shared/textFold'

const PLAIN: Record<string, string> = { ç: 'c', ğ: 'g', ö: 'o', ş: 's', ü: 'u' }

/** For searches typed without Turkish letters: "corba" finds "Çorba". */
export function foldTextAscii(value: unknown): string {
  return foldText(value).replace(/[çğöşü]/g, letter => PLAIN[letter]!)
}
