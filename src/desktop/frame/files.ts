import fs from 'node:fs'
import { createRequire } from 'node:module'
import type { SiteFile } from '../page/site'
import { texts } from '../texts'
import { PROGRAM_ICON } from './icon'
import { FRAME_STYLE } from './style'

const PAGE = (title: string, isAlone: boolean) => `<!doctype html>
<html lang="${texts.language}"${isAlone ? ' class="alone"' : ''}>
<head><meta charset="utf-8"><title>${title}</title><link rel="icon" href="${PROGRAM_ICON}"><link rel="stylesheet" href="/style.css"></head>
<body></body>
</html>`

/** The files of the outer frame. Its scripts are not among them: they run in a world that no page can reach. */
export function frameFiles(title: string, isAlone: boolean): Map<string, SiteFile> {
  const files = new Map<string, SiteFile>([
    ['/', { type: 'text/html; charset=utf-8', body: PAGE(title, isAlone) }],
    ['/style.css', { type: 'text/css; charset=utf-8', body: FRAME_STYLE }],
  ])
  for (const part of ['latin', 'latin-ext']) {
    const body = fontFile(part)
    if (body) files.set(`/${part}.woff2`, { type: 'font/woff2', body })
  }
  return files
}

/** Without the typeface, the frame falls back to the one of the system. */
function fontFile(part: string): Buffer | null {
  try {
    const name = `@fontsource-variable/ibm-plex-sans/files/ibm-plex-sans-${part}-wdth-normal.woff2`
    return fs.readFileSync(createRequire(import.meta.url).resolve(name))
  } catch {
    return null
  }
}
