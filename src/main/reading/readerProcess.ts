// Runs in a process of its own, one reading at a time.
import { Worker } from 'node:worker_threads'
import { recordPieces } from '../../desktop/page/pieces'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { inSnapshot } from '../database/db'
import { setLanguage } from '../i18n'
import { setChosenFiles } from '../ipc/importTokenStore'
import { registerRequests } from '../ipc/registerRequests'
import { READINGS } from './longReading'
import type { Job, ReaderMessage } from './reader'

endWithTheCore()
registerRequests()
process.on('message', read)
void send({ isReady: true })

async function read({ channel, args, isForPage, language, dataFolder, logFolder, chosenFiles }: Job): Promise<void> {
  setDataFolder(dataFolder)
  setLogFolder(logFolder)
  setLanguage(language)
  setChosenFiles(chosenFiles)
  try {
    const answer = await inSnapshot(() => READINGS.get(channel)!(...args))
    if (isForPage) for (const piece of recordPieces(answer)) await send({ piece })
    await send({ answer: isForPage ? null : answer })
  } catch (error) {
    const { message, code, stack } = error as NodeJS.ErrnoException
    await send({ failure: { message, code, stack } })
  }
}

function send(message: ReaderMessage): Promise<unknown> {
  return new Promise(sent => process.send!(message, sent))
}

/** The input closes when the core has gone, however it went. A thread notices that even in the middle of a query. */
function endWithTheCore(): void {
  const watch = `
    const end = () => process.kill(process.pid, 'SIGKILL')
    new (require('node:net').Socket)({ fd: 0, writable: false }).on('close', end).on('error', end).resume()`
  new Worker(watch, { eval: true, execArgv: [] }).unref()
}
