import { Worker } from 'node:worker_threads'

/**
 * Runs long work beside the core's one thread, so that requests go on being answered. The work is given as text, the
 * body of an async function of `input` and `require`: so it runs alike from the sources and from the bundle.
 */
export function runInWorker<Answer>(body: string, input: unknown): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const worker = new Worker(
      FRAME.replace('BODY', () => body),
      {
        eval: true,
        execArgv: [],
        workerData: { input, program: import.meta.url },
      },
    )
    worker.once('message', ({ answer, error }) => {
      if (error) reject(Object.assign(new Error(error.message), error))
      else resolve(answer)
    })
    worker.once('error', reject)
    worker.once('exit', code => reject(new Error(`The worker ended without an answer (${code})`)))
  })
}

const FRAME = `
const { parentPort, workerData } = require('node:worker_threads')
const run = async (input, require) => { BODY }
run(workerData.input, require('node:module').createRequire(workerData.program)).then(
  answer => parentPort.postMessage({ answer }),
  error => parentPort.postMessage({ error: { message: error.message, code: error.code } }),
)`
