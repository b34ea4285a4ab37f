import fs from 'node:fs'
import path from 'node:path'
import type { CompanyInfo, CompanyInput } from '../../../shared/api/settings'
import { inTransaction } from '../../database/db'
import { t } from '../../i18n'
import { escapeHtml } from '../../utils/escapeHtml'
import { deleteSetting, getSettingIfReadable, setSetting } from './settingsStore'

const COMPANY_FIELDS = {
  name: { key: 'company_name', maxLength: 120 },
  address: { key: 'company_address', maxLength: 300, multiLine: true },
  phone: { key: 'company_phone', maxLength: 40 },
  taxOffice: { key: 'company_tax_office', maxLength: 80 },
  taxNumber: { key: 'company_tax_number', maxLength: 30 },
} as const
type CompanyField = keyof typeof COMPANY_FIELDS
const FIELD_NAMES = Object.keys(COMPANY_FIELDS) as CompanyField[]

const LOGO_KEY = 'company_logo'
const MAX_LOGO_KB = 512
const LOGO_DATA_URL = /^data:image\/(?:png|jpeg);base64,[A-Za-z\d+/=]+$/
const PNG = { mime: 'image/png', signature: Buffer.from('89504e470d0a1a0a', 'hex') }
const JPEG = { mime: 'image/jpeg', signature: Buffer.from('ffd8ff', 'hex') }
const LOGO_TYPES: Record<string, typeof PNG | undefined> = { '.png': PNG, '.jpg': JPEG, '.jpeg': JPEG }

export function getCompany(): CompanyInfo {
  const textOf = (field: CompanyField) => getSettingIfReadable(COMPANY_FIELDS[field].key) ?? ''
  const logo = getSettingIfReadable(LOGO_KEY) ?? ''
  return {
    name: textOf('name'),
    address: textOf('address'),
    phone: textOf('phone'),
    taxOffice: textOf('taxOffice'),
    taxNumber: textOf('taxNumber'),
    logo: LOGO_DATA_URL.test(logo) ? logo : null,
  }
}

export function setCompany(data: CompanyInput): { success: true; company: CompanyInfo } {
  const changes = FIELD_NAMES.filter(field => data[field] !== undefined).map(
    field => [COMPANY_FIELDS[field].key, normalizeField(field, data[field])] as const,
  )
  inTransaction(() => {
    for (const [key, value] of changes) {
      if (value) setSetting(key, value)
      else deleteSetting(key)
    }
    if (data.logo === null) deleteSetting(LOGO_KEY)
  })
  return { success: true, company: getCompany() }
}

/** The image itself is stored, not its path: the letterhead outlives a file that is moved or deleted. */
export function setCompanyLogoFromFile(file: string): { success: true; company: CompanyInfo } {
  const type = LOGO_TYPES[path.extname(file).toLowerCase()]
  if (!type) throw new Error(t('appSettings.err_logo_type'))
  const image = readLogo(file)
  if (image.length <= type.signature.length || !image.subarray(0, type.signature.length).equals(type.signature)) {
    throw new Error(t('appSettings.err_logo_type'))
  }
  setSetting(LOGO_KEY, `data:${type.mime};base64,${image.toString('base64')}`)
  return { success: true, company: getCompany() }
}

/** The company's texts as they head a workbook; none when no text is set. */
export function getLetterheadLines(): string[] {
  const { name, ...details } = getCompany()
  return [name, ...detailLines(details)].filter(Boolean)
}

/** Puts the letterhead at the top of a document's page. */
export function injectLetterhead(html: string): string {
  const letterhead = letterheadHtml()
  return letterhead ? html.replace(/<body(?:\s[^>]*)?>/i, body => `${body}\n${letterhead}`) : html
}

function normalizeField(field: CompanyField, value: unknown): string {
  if (value === null) return ''
  const { maxLength, ...options } = COMPANY_FIELDS[field]
  const text = typeof value === 'string' ? value.replace(/\r\n?/g, '\n') : null
  const forbidden = 'multiLine' in options ? /(?!\n)\p{Cc}/u : /\p{Cc}/u
  if (text === null || forbidden.test(text)) throw new Error(t('appSettings.err_company_invalid'))
  const trimmed = text.trim()
  if ([...trimmed].length > maxLength) {
    throw new Error(t('appSettings.err_company_too_long', { field: t(`appSettings.field_${field}`), max: maxLength }))
  }
  return trimmed
}

function readLogo(file: string): Buffer {
  let size: number | null
  try {
    const stats = fs.statSync(file)
    size = stats.isFile() ? stats.size : null
  } catch {
    size = null
  }
  if (size === null) throw new Error(t('appSettings.err_logo_invalid'))
  if (size > MAX_LOGO_KB * 1024) throw new Error(t('appSettings.err_logo_too_large', { maxKb: MAX_LOGO_KB }))
  return fs.readFileSync(file)
}

function detailLines({ address, phone, taxOffice, taxNumber }: Omit<CompanyInfo, 'name'>): string[] {
  const tax = [taxOffice, taxNumber].filter(Boolean).join(' / ')
  return [
    ...address.split('\n').map(line => line.trim()),
    phone && `${t('appSettings.letterhead_phone')}: ${phone}`,
    tax && `${t('appSettings.letterhead_tax')}: ${tax}`,
  ].filter(Boolean)
}

function letterheadHtml(): string {
  const { name, logo, ...details } = getCompany()
  const lines = detailLines({ ...details, logo }).map(line => `<div class="lh-line">${escapeHtml(line)}</div>`)
  if (name) lines.unshift(`<div class="lh-name">${escapeHtml(name)}</div>`)
  if (lines.length === 0 && !logo) return ''
  return `<style>
.letterhead { display: flex; align-items: center; gap: 14px; margin-bottom: 14px; padding-bottom: 10px; border-bottom: 1px solid #bbb }
.letterhead img { max-height: 56px; max-width: 140px; object-fit: contain }
.lh-name { font-size: 15px; font-weight: bold }
.lh-line { font-size: 10px; color: #444 }
</style>
<div class="letterhead">${logo ? `<img src="${logo}" alt="">` : ''}<div>${lines.join('')}</div></div>`
}
