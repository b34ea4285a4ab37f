import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { usualPlaces } from './places'
import { pretendWindows, testFolder } from './testSystem'

beforeEach(({ skip }) => skip(process.platform === 'win32', 'the folders of other systems have other paths there'))

function homeWith(...folders: string[]): string {
  const home = testFolder()
  for (const folder of folders) fs.mkdirSync(path.join(home, folder), { recursive: true })
  vi.stubEnv('HOME', home)
  vi.stubEnv('XDG_CONFIG_HOME', home)
  return home
}

async function placesBelow(home: string): Promise<string[]> {
  return (await usualPlaces()).map(place => `${place.name} ${place.path.replace(home, '~')}`)
}

test('Linux: the folders are where its settings say, else under their usual names', async () => {
  const home = homeWith('Masaüstü', 'Documents', 'Downloads')
  vi.spyOn(process, 'platform', 'get').mockReturnValue('linux')
  fs.writeFileSync(path.join(home, 'user-dirs.dirs'), 'XDG_DESKTOP_DIR="$HOME/Masaüstü"\nXDG_DOWNLOAD_DIR="$HOME/"\n')
  expect(await placesBelow(home)).toEqual(['Home ~', 'Desktop ~/Masaüstü', 'Documents ~/Documents', 'Computer /'])
})

test('Windows is asked for them', async () => {
  const home = homeWith('Desktop', 'OneDrive/Masaüstü', 'İndirilenler')
  pretendWindows(`printf '%s\\r\\n' "$HOME/OneDrive/Masaüstü" '' "$HOME/İndirilenler"`)
  expect(await placesBelow(home)).toEqual(['Home ~', 'Desktop ~/OneDrive/Masaüstü', 'Downloads ~/İndirilenler'])
})

test('macOS offers its drives', async () => {
  const home = homeWith()
  vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin')
  vi.spyOn(fs.promises, 'stat').mockResolvedValue(fs.statSync(home))
  expect(await placesBelow(home)).toContain('Drives /Volumes')
})

test('a network drive that is away holds nobody up', async () => {
  homeWith()
  pretendWindows('exit')
  const never = new Promise<never>(() => {})
  vi.spyOn(fs.promises, 'stat').mockImplementation(place => (place === 'N:\\' ? never : Promise.reject(new Error())))
  expect((await usualPlaces()).map(place => place.name)).toEqual(['N:'])
})
