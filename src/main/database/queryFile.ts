import { Worker } from 'node:worker_threads'

type Statement = [sql: string, ...parameters: unknown[]]

/**
 * Runs the statements on a connection of their own that may only read, and answers the rows of each. They run beside
 * the core's one thread, so that requests go on being answered however large the file is.
 */
export function queryFile(file: string, ...statements: Statement[]): Promise<unknown[][]> {
  return new Promise((resolve, reject) => {
    // Given as text, the script runs alike from the sources and from the bundle.
    const workerData = { file, statements, program: import.meta.url }
    const worker = new Worker(SCRIPT, { eval: true, execArgv: [], workerData })
    worker.once('message', resolve)
    worker.once('error', reject)
    worker.once('exit', () => reject(new Error(`${file}: no answer`)))
  })
}

const SCRIPT = `
const fs = require('node:fs')
const { parentPort, workerData } = require('node:worker_threads')
const { file, statements, program } = workerData
const Database = require('node:module').createRequire(program)('better-sqlite3')

try {
  parentPort.postMessage(run())
} catch (error) {
  // Errors of the database library lose their message on the way to another thread.
  throw new Error(error.message)
}

function run() {
  const journal = file + '-wal'
  const isInUse = fs.existsSync(journal)
  const db = new Database(file, { readonly: true, fileMustExist: true })
  try {
    return statements.map(([sql, ...parameters]) => {
      const statement = db.prepare(sql)
      if (statement.reader) return statement.all(...parameters)
      statement.run(...parameters)
      return []
    })
  } finally {
    db.close()
    // A connection that may only read leaves its empty side files behind, here beside a file of the user.
    if (!isInUse && fs.statSync(journal, { throwIfNoEntry: false })?.size === 0) {
      try {
        for (const ending of ['-wal', '-shm']) fs.rmSync(file + ending, { force: true })
      } catch {
        // A virus scanner may be looking at them. They do no harm.
      }
    }
  }
}`
