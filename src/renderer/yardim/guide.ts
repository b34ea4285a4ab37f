import { type Language, useLanguage } from '../i18n'
import en from '../locales/en/yardim.json'
import tr from '../locales/tr/yardim.json'

/** The guide is long and read rarely, so its texts come with the help screen instead of with every start. */

export type GuideText = (key: string) => string

const TEXTS: Record<Language, GuideText> = { en: textsOf(en), tr: textsOf(tr) }

export function useGuideText(): GuideText {
  return TEXTS[useLanguage()]
}

/** A question and its answer stand in the catalogs as `genel_q0` and `genel_a0`. */
export interface HelpItemKeys {
  question: string
  answer: string
}

export interface HelpSectionKeys {
  title: string
  items: HelpItemKeys[]
}

/** In the order in which they are shown. */
export const HELP_SECTIONS: HelpSectionKeys[] = [
  helpSection('genel', upTo(7)),
  helpSection('dashboard', upTo(7)),
  helpSection('cari', [0, 13, 2, 3, 4, 5, 6, 7, 8, 9, 10, 14, 12]),
  helpSection('kasa', [0, 1, 13, 12, 2, 3, 4, 5, 6, 10, 8, 11]),
  helpSection('stok', upTo(12)),
  helpSection('alis_satis', upTo(10)),
  helpSection('cek', upTo(9)),
  helpSection('raporlar', [14, 3, 4, 5, 6, 7, 8, 9, 10, 18, 12, 19, 20]),
  helpSection('ayarlar', [0, 1, ...upTo(15).slice(3)]),
  helpSection('turizm', upTo(23)),
  helpSection('emlak', upTo(22)),
  helpSection('rst_masa', upTo(5)),
  helpSection('rst_menu', upTo(5)),
  helpSection('rst_maliyet', upTo(9)),
  helpSection('mutfak', upTo(7)),
  helpSection('rst_garson', upTo(3)),
  helpSection('rst_indirim', upTo(3)),
  helpSection('rst_odeme', upTo(5)),
  helpSection('rst_gunsonu', upTo(2)),
  helpSection('rst_rapor', upTo(1)),
  helpSection('sorunlar', upTo(3)),
]

function textsOf(catalog: Record<string, string>): GuideText {
  return key => catalog[key]!
}

function helpSection(name: string, numbers: number[]): HelpSectionKeys {
  return {
    title: `section_${name}`,
    items: numbers.map(number => ({ question: `${name}_q${number}`, answer: `${name}_a${number}` })),
  }
}

function upTo(last: number): number[] {
  return Array.from({ length: last + 1 }, (_, number) => number)
}
