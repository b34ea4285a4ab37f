import { posix } from 'node:path'
import type { Archive } from './archive'
import { isDateFormat, isPercentFormat } from './formats'
import { type Budget, MAX_LIST_BYTES } from './limits'
import { attribute, scanXml, unescapeXml, type XmlListener } from './xml'

/** What must be known of a workbook before a cell of it can be read. */
export interface Contents {
  /** The tabs with cells, in their order; a chart on a tab of its own is none of them. */
  tabs: { name: string; part: string }[]
  sharedTextsPart: string | undefined
  /** For each style, whether it shows a number as a date, and whether in percent. */
  dateStyles: boolean[]
  percentStyles: boolean[]
  countsFrom1904: boolean
}

interface Link {
  /** The last word of the type, which is the same in the format's strict and transitional forms. */
  type: string
  part: string
}

const NAME = attribute('name')
const LINK = attribute('id')
const DATE_1904 = attribute('date1904')
const ID = attribute('Id')
const TYPE = attribute('Type')
const TARGET = attribute('Target')
const FORMAT_ID = attribute('numFmtId')
const FORMAT_CODE = attribute('formatCode')

export async function readContents(archive: Archive, budget: Budget): Promise<Contents> {
  const scan = (part: string, listener: XmlListener) => scanXml(archive.text(part, MAX_LIST_BYTES), budget, listener)
  const plain = (written: string) => unescapeXml(written, budget)
  const partOfType = (links: Map<string, Link>, type: string) =>
    [...links.values()].find(link => link.type === type && archive.has(link.part))?.part

  const workbook = partOfType(await readLinks(''), 'officeDocument')
  if (!workbook) throw new Error('No workbook in the archive')
  const links = await readLinks(workbook)
  const styles = partOfType(links, 'styles')
  const formats = styles ? await readFormats(styles) : []
  const contents: Contents = {
    tabs: [],
    sharedTextsPart: partOfType(links, 'sharedStrings'),
    dateStyles: formats.map(isDateFormat),
    percentStyles: formats.map(isPercentFormat),
    countsFrom1904: false,
  }
  let isWorkbook = false
  await scan(workbook, {
    open(name, attributes) {
      if (name === 'workbook') isWorkbook = true
      if (name === 'workbookPr') contents.countsFrom1904 ||= ['1', 'true'].includes(DATE_1904(attributes))
      const link = name === 'sheet' ? links.get(LINK(attributes)) : undefined
      if (link?.type === 'worksheet') contents.tabs.push({ name: plain(NAME(attributes)), part: link.part })
    },
  })
  if (!isWorkbook) throw new Error('A document of another kind')
  return contents

  async function readLinks(owner: string): Promise<Map<string, Link>> {
    const { dir, base } = posix.parse(owner)
    const links = new Map<string, Link>()
    await scan(posix.join(dir, '_rels', `${base}.rels`), {
      open(name, attributes) {
        if (name !== 'Relationship') return
        const part = posix.resolve('/', dir, plain(TARGET(attributes))).slice(1)
        links.set(ID(attributes), { type: posix.basename(TYPE(attributes)), part })
      },
    })
    return links
  }

  /** Of each style: the number of a built-in one, or its code. */
  async function readFormats(part: string): Promise<(number | string)[]> {
    const ownFormats = new Map<number, string>()
    const formatIds: number[] = []
    let list = ''
    await scan(part, {
      open(name, attributes) {
        // Named styles and conditional formats have elements of the same names.
        if (name === 'numFmts' || name === 'cellXfs') list = name
        if (list === 'cellXfs' && name === 'xf') formatIds.push(Number(FORMAT_ID(attributes)))
        if (list === 'numFmts' && name === 'numFmt') {
          ownFormats.set(Number(FORMAT_ID(attributes)), plain(FORMAT_CODE(attributes)))
        }
      },
      close(name) {
        if (name === list) list = ''
      },
    })
    return formatIds.map(id => ownFormats.get(id) ?? id)
  }
}
