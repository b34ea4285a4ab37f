import crypto from 'node:crypto'
import fs from 'node:fs'
import net from 'node:net'
import os from 'node:os'
import path from 'node:path'
import { onceLetGo } from '../../../../desktop/heldFile'
import { runPowerShell } from '../../../../desktop/powerShell'
import { SPOOLER_SCRIPT } from './spoolerScript'

/** The two ways in which the bytes of one job reach a printer. Jobs share nothing and wait for no other. */

export const DEFAULT_PORT = 9100
const PS_TIMEOUT_MS = 20_000
const NET_TIMEOUT_MS = 5_000
const JOB_FILE_ATTEMPTS = 5

export async function sendToWindowsPrinter(name: string, bytes: Buffer, timeLimitMs = PS_TIMEOUT_MS): Promise<void> {
  if (process.platform !== 'win32') throw new Error("Windows yazıcısı yalnızca Windows'ta desteklenir.")
  if (!name.trim()) throw new Error('Yazıcı adı boş.')
  const file = writeTempReceipt(bytes)
  try {
    const variables = { RECEIPT_FILE: file, RECEIPT_PRINTER: name.trim() }
    const { code, timedOut, stderr } = await runPowerShell(SPOOLER_SCRIPT, { variables, timeLimitMs, encoded: true })
    if (timedOut) throw new Error('Yazıcıya gönderim zaman aşımına uğradı.')
    if (code !== 0) throw new Error(extractReason(stderr) || `PowerShell çıkış kodu ${code}`)
  } finally {
    removeJobFile(file)
  }
}

/** Done once the printer has closed the connection. */
export function sendToNetworkPrinter(
  { host, port = DEFAULT_PORT }: { host: string; port?: number },
  bytes: Buffer,
  timeLimitMs = NET_TIMEOUT_MS,
): Promise<void> {
  return new Promise((resolve, reject) => {
    const socket = net.connect({ host, port })
    // Only our own progress restarts it: status bytes from a printer that never closes would hold the job for ever.
    const timer = setTimeout(() => fail('Ağ yazıcısına bağlanılamadı (zaman aşımı).'), timeLimitMs)
    const fail = (message: string) => {
      reject(new Error(message))
      socket.destroy()
    }
    socket.on('connect', () => {
      timer.refresh()
      socket.end(bytes)
    })
    socket.on('finish', () => timer.refresh())
    socket.on('error', error => fail(`Ağ yazıcısına bağlanılamadı: ${reasonOf(error)}`))
    socket.on('close', () => {
      clearTimeout(timer)
      resolve()
    })
    // A socket whose input is not read never closes.
    socket.resume()
  })
}

/** The system's code where there is one, since its message names paths. */
export function reasonOf(error: unknown): string {
  return error instanceof Error ? ((error as NodeJS.ErrnoException).code ?? error.message) : String(error)
}

function writeTempReceipt(bytes: Buffer): string {
  for (let attempt = 1; ; attempt++) {
    const name = `receipt_${process.pid}_${Date.now()}_${crypto.randomBytes(6).toString('hex')}.bin`
    const file = path.join(os.tmpdir(), name)
    try {
      fs.writeFileSync(file, bytes, { flag: 'wx', mode: 0o600 })
      return file
    } catch (error) {
      const reason = reasonOf(error)
      // A full disk leaves the beginning of our file; a name that was taken is somebody else's.
      if (reason !== 'EEXIST') removeJobFile(file)
      else if (attempt < JOB_FILE_ATTEMPTS) continue
      throw new Error(`Geçici fiş dosyası oluşturulamadı: ${reason}`)
    }
  }
}

function removeJobFile(file: string): void {
  // The job's outcome stands, whatever becomes of its file.
  onceLetGo(() => fs.unlinkSync(file)).catch(() => {})
}

function extractReason(errorOutput: string): string {
  return /(?:Open|StartDoc|StartPage|Write)Printer failed \(\d+\)/.exec(errorOutput)?.[0] ?? ''
}
