import path from 'node:path'
import { Connection } from './browser/connection'
import { installedBrowsers } from './browser/find'
import { spawnBrowser } from './browser/spawn'
import { dataFolder } from './paths'
import type { PdfOptions, ProcessGone } from './types'

const IDLE_MS = 60_000
const MM_PER_INCH = 25.4
const A4_MM = { width: 210, height: 297 }

interface PdfPrinter {
  print(html: string, options?: PdfOptions): Promise<Buffer>
  end(): void
}

/** A browser with a visible window cannot print to a file, so a second one without any does it. It ends when idle. */
export function createPdfPrinter(onGone: (details: ProcessGone) => void): PdfPrinter {
  let connection: Connection | null = null
  let idle: NodeJS.Timeout | undefined
  let jobs = 0

  return {
    async print(html, { landscape = false, marginMm = 15 } = {}) {
      clearTimeout(idle)
      jobs++
      try {
        if (!connection?.isOpen) connection = start()
        return await print(connection, html, landscape, marginMm / MM_PER_INCH)
      } finally {
        jobs--
        if (jobs === 0) idle = setTimeout(end, IDLE_MS).unref()
      }
    },
    end,
  }

  function start(): Connection {
    const child = spawnBrowser(installedBrowsers()[0]!, {
      profileFolder: path.join(dataFolder(), 'browser-pdf'),
      flags: ['--headless=new', '--disable-gpu', 'about:blank'],
    })
    child.on('exit', (exitCode, signal) => {
      if (exitCode !== 0) onGone({ reason: signal ?? 'exited', exitCode })
    })
    return new Connection(child)
  }

  function end(): void {
    clearTimeout(idle)
    connection?.browser.send('Browser.close').catch(() => {})
    connection = null
  }
}

async function print(connection: Connection, html: string, landscape: boolean, margin: number): Promise<Buffer> {
  const { browser } = connection
  const { targetId } = await browser.send('Target.createTarget', { url: 'about:blank' })
  try {
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    const page = connection.session(sessionId)
    page.on('Fetch.requestPaused', ({ requestId }) => {
      page.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' }).catch(() => {})
    })
    await page.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })
    await page.send('Emulation.setScriptExecutionDisabled', { value: true })
    const { frameTree } = await page.send('Page.getFrameTree')
    await page.send('Page.setDocumentContent', { frameId: frameTree.frame.id, html })
    const { data } = await page.send('Page.printToPDF', {
      landscape,
      paperWidth: A4_MM.width / MM_PER_INCH,
      paperHeight: A4_MM.height / MM_PER_INCH,
      marginTop: margin,
      marginBottom: margin,
      marginLeft: margin,
      marginRight: margin,
      printBackground: true,
      // Tags for screen readers make a long statement twenty times as large.
      generateTaggedPDF: false,
    })
    return Buffer.from(data, 'base64')
  } finally {
    await browser.send('Target.closeTarget', { targetId }).catch(() => {})
  }
}
