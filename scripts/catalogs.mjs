// Lists the files of src/renderer/locales in catalogs.ts, so that a new namespace needs nothing but its two files.
// Every build does this; by hand: node scripts/catalogs.mjs
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const LOCALES = new URL('../src/renderer/locales/', import.meta.url)
/** The guide is long and read rarely: the help screen loads it by itself. */
const LOADED_ON_DEMAND = ['yardim.json']

export function writeCatalogs() {
  const namespaces = readdirSync(new URL('en', LOCALES))
    .filter(file => file.endsWith('.json') && !LOADED_ON_DEMAND.includes(file))
    .map(file => file.slice(0, -'.json'.length))
    .sort()
  const imports = language => namespaces.map(name => `import ${language}_${name} from './${language}/${name}.json'`)
  const entries = language => namespaces.map(name => `  ${name}: ${language}_${name},`)
  const text = [
    '// Written by scripts/catalogs.mjs from the files in en/. Changes made here are lost.',
    ...imports('en'),
    ...imports('tr'),
    '',
    '/** One document per language; the English one decides which keys exist. */',
    ...['const en = {', ...entries('en'), '}', ''],
    ...['const tr: Catalog = {', ...entries('tr'), '}', ''],
    'export type Catalog = typeof en',
    'export const catalogs = { tr, en }',
    '',
  ].join('\n')
  const file = new URL('catalogs.ts', LOCALES)
  if (readFileSync(file, 'utf8') !== text) writeFileSync(file, text)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) writeCatalogs()
