/*
 * Checks how company details are cleaned, refused and stored, which logo files are accepted, and
 * how both end up in a letterhead. Documents get the details as HTML with the logo, workbooks as
 * plain lines of text.
 */
import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { useTestDatabase } from '../../testing/testDatabase'
import { getCompany, getLetterheadLines, injectLetterhead, setCompany, setCompanyLogoFromFile } from './companySettings'
import { getSetting } from './settingsStore'

useTestDatabase()

/**
 * The first bytes followed by zeros are enough here, as the tests need files that are recognised
 * as images, not ones that can be shown.
 */
const PNG = Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), Buffer.alloc(100)])
const JPEG = Buffer.concat([Buffer.from('ffd8ff', 'hex'), Buffer.alloc(100)])

function logoFile(name: string, content: Buffer): string {
  const file = path.join(dataFolder(), name)
  fs.writeFileSync(file, content)
  return file
}

test('a change touches only the given fields; an emptied one leaves no row', () => {
  setCompany({ name: ' Öz Işık ', address: 'Çarşı Cad. 5\r\nKadıköy', phone: '0216' })
  // The null empties the phone and removes its row, while name and address are not mentioned and
  // stay.
  setCompany({ phone: null, taxOffice: 'Kadıköy' })
  expect(getCompany()).toEqual({
    name: 'Öz Işık',
    address: 'Çarşı Cad. 5\nKadıköy',
    phone: '',
    taxOffice: 'Kadıköy',
    taxNumber: '',
    logo: null,
  })
  expect(getSetting('company_phone')).toBeNull()
})

test('one refused field keeps all of them from being saved', () => {
  expect(() => setCompany({ phone: '0216', name: 'a\tb' })).toThrow('Şirket bilgileri geçersiz.')
  // Each of these characters takes two units of a JavaScript string. 120 of them, 240 units, are
  // accepted below, so the limit counts characters and not length.
  expect(() => setCompany({ phone: '0216', name: '😀'.repeat(121) })).toThrow('120')
  expect(getCompany().phone).toBe('')
  setCompany({ name: '😀'.repeat(120) })
})

test('a logo must be what its name says, and small', () => {
  // The content is a PNG under the name of a JPG: name and content must agree, not just each be
  // allowed.
  expect(() => setCompanyLogoFromFile(logoFile('a.jpg', PNG))).toThrow('PNG veya JPG')
  expect(() => setCompanyLogoFromFile(logoFile('a.gif', PNG))).toThrow('PNG veya JPG')
  expect(() => setCompanyLogoFromFile(logoFile('a.png', Buffer.concat([PNG, Buffer.alloc(600 * 1024)])))).toThrow('512')
  expect(() => setCompanyLogoFromFile(path.join(dataFolder(), 'missing.png'))).toThrow('geçersiz')
  const { company } = setCompanyLogoFromFile(logoFile('a.JPEG', JPEG))
  expect(company.logo).toBe(`data:image/jpeg;base64,${JPEG.toString('base64')}`)
})

test('the letterhead heads workbooks with its texts and documents with its logo too', () => {
  // The tag is in capitals and has an attribute, so a search for a plain lowercase body tag would
  // miss it.
  const page = '<html><BODY class="a">İçerik</BODY></html>'
  expect(injectLetterhead(page)).toBe(page)
  setCompanyLogoFromFile(logoFile('a.png', PNG))
  // A logo alone gives a workbook no lines, but already gives a document its letterhead.
  expect(getLetterheadLines()).toEqual([])
  expect(injectLetterhead(page)).toContain('<img src="data:image/png;base64,')

  setCompany({
    name: 'A & B <i>',
    address: 'Cadde 5\n\n Kadıköy',
    phone: '0216',
    taxOffice: 'Kadıköy',
    taxNumber: '12',
  })
  // The blank line of the address is dropped and the rest trimmed; tax office and number share a
  // line. Markup characters stay as typed here and are escaped only in the HTML below.
  expect(getLetterheadLines()).toEqual(['A & B <i>', 'Cadde 5', 'Kadıköy', 'Tel: 0216', 'Vergi: Kadıköy / 12'])
  expect(injectLetterhead(page)).toMatch(/<BODY class="a">\n<style>.*A &amp; B &lt;i&gt;.*İçerik/s)
})
