/*
 * Runs both senders for real against substitutes: a socket handler plays the network printer, and
 * a few shell lines run in place of PowerShell. The network cases look at the bytes received and
 * at how the promise settles. The spooler cases point the temporary folder at a test folder, so
 * that a listing afterwards shows whether a job file stayed behind.
 */
import crypto from 'node:crypto'
import fs from 'node:fs'
import type { Socket } from 'node:net'
import path from 'node:path'
import { describe, expect, test, vi } from 'vitest'
import { pretendWindows, testFolder } from '../../../../desktop/testSystem'
import { networkPrinter } from '../../../testing/networkPrinter'
import { sendToNetworkPrinter, sendToWindowsPrinter } from './rawPrinter'
import { SPOOLER_SCRIPT } from './spoolerScript'

const JOB = Buffer.from([0x1b, 0x74, 13, 0, 0xff, 0x0a])
const SHORT_LIMIT_MS = 300
const NET_TIMED_OUT = 'Ağ yazıcısına bağlanılamadı (zaman aşımı).'

describe('a network printer', () => {
  test('takes the job, also when it answers with status bytes', async () => {
    // The sender has to drain these 200,000 bytes, because a socket with unread input never closes
    // and the promise waits for the close.
    const printer = await networkPrinter(socket => socket.on('end', () => socket.end()).write(Buffer.alloc(200_000)))
    await sendToNetworkPrinter(printer, JOB)
    expect(printer.jobs).toEqual([JOB])
  })

  const chatter = (socket: Socket) => {
    // At 20 ms apart, about 15 writes fall within the 300 ms limit. Were incoming data to restart
    // the sender's timer, this case would never time out.
    const timer = setInterval(() => socket.write('\x14'), 20)
    socket.on('close', () => clearInterval(timer))
  }
  test.each([
    ['stays silent', () => {}],
    ['sends its status for ever', chatter],
  ])('that %s times out', async (_, behave) => {
    await expect(sendToNetworkPrinter(await networkPrinter(behave), JOB, SHORT_LIMIT_MS)).rejects.toThrow(NET_TIMED_OUT)
  })

  test('that resets or refuses the connection fails the job with the code', async () => {
    const printer = await networkPrinter(socket => socket.once('data', () => socket.resetAndDestroy()))
    // Which code turns up depends on whether the reset meets the sender while it writes, shuts
    // down or reads.
    await expect(sendToNetworkPrinter(printer, JOB)).rejects.toThrow(/bağlanılamadı: E(CONNRESET|PIPE|NOTCONN)$/)
    printer.switchOff()
    await expect(sendToNetworkPrinter(printer, JOB)).rejects.toThrow('Ağ yazıcısına bağlanılamadı: ECONNREFUSED')
  })
})

describe.skipIf(process.platform === 'win32')('the spooler', () => {
  /** Answers the temporary folder. */
  function spoolerThat(lines: string): string {
    pretendWindows(lines)
    const temp = testFolder()
    // Outside Windows, os.tmpdir() reads TMPDIR on each call, so the job file lands here.
    vi.stubEnv('TMPDIR', temp)
    return temp
  }

  test('gets one constant command, the name as a value and the bytes in a private file', async () => {
    const seen = testFolder()
    // `cp -p` keeps the file's mode, which is checked below, after the sender has removed the
    // original.
    const temp = spoolerThat(
      `cd ${seen}; echo "$@" > args; printf %s "$RECEIPT_PRINTER" > name; cp -p "$RECEIPT_FILE" job`,
    )
    const script = Buffer.from(SPOOLER_SCRIPT, 'utf16le').toString('base64')
    // Quotes, `$( )`, backticks and `%PATH%` would change or run if the name were ever pasted into
    // a command.
    for (const name of ['POS80', '"; $(calc)', "Fiş' -Command `x` %PATH%"]) {
      await sendToWindowsPrinter(` ${name} `, JOB)
      const read = (file: string) => fs.readFileSync(path.join(seen, file))
      expect(String(read('args'))).toBe(
        `-NoProfile -NonInteractive -ExecutionPolicy Bypass -EncodedCommand ${script}\n`,
      )
      expect(String(read('name'))).toBe(name)
      expect(read('job')).toEqual(JOB)
      expect(fs.statSync(path.join(seen, 'job')).mode & 0o777).toBe(0o600)
    }
    expect(fs.readdirSync(temp)).toEqual([])
  })

  test.each([
    [
      'a failed call',
      `echo '<S>x: "WritePrinter failed (63)"_x000D_</S>' >&2; exit 1`,
      'POS',
      /^WritePrinter failed \(63\)$/,
    ],
    ['any other failure', 'echo oops >&2; exit 3', 'POS', /^PowerShell çıkış kodu 3$/],
    ['a name that no variable can hold', 'exit 0', 'P\0S', /null bytes/],
  ])('%s leaves no job file', async (_, lines, name, reason) => {
    const temp = spoolerThat(lines)
    await expect(sendToWindowsPrinter(name, JOB)).rejects.toThrow(reason)
    expect(fs.readdirSync(temp)).toEqual([])
  })

  test('a shell that takes too long is ended, and its job file goes', async () => {
    // `exec` turns the shell into the sleep itself, so ending that one process leaves no child
    // running.
    const temp = spoolerThat('exec sleep 60')
    await expect(sendToWindowsPrinter('POS', JOB, SHORT_LIMIT_MS)).rejects.toThrow('zaman aşımına uğradı')
    expect(fs.readdirSync(temp)).toEqual([])
  })

  test("another's file of the same name is neither overwritten nor removed", async () => {
    const taken = path.join(spoolerThat('exit 0'), `receipt_${process.pid}_1_000000000000.bin`)
    fs.writeFileSync(taken, 'theirs')
    vi.spyOn(Date, 'now').mockReturnValue(1)
    const sameDigits = () => Buffer.alloc(6)
    // Only the first draw collides, so the second attempt gets a random name and the job succeeds.
    const draw = vi.spyOn(crypto, 'randomBytes').mockImplementationOnce(sameDigits)
    await sendToWindowsPrinter('POS', JOB)
    // Now each of the five attempts meets the taken name, and the sender gives up.
    draw.mockImplementation(sameDigits)
    await expect(sendToWindowsPrinter('POS', JOB)).rejects.toThrow('Geçici fiş dosyası oluşturulamadı: EEXIST')
    expect(fs.readFileSync(taken, 'utf8')).toBe('theirs')
  })
})
