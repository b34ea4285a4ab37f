import fs from 'node:fs'
import path from 'node:path'
import { inspect } from 'node:util'
import { logFolder } from '../../desktop/paths'
import { timeOfDay, todayLocal } from './dateUtils'

const MAX_LOG_BYTES = 10 * 1024 * 1024
type Level = 'info' | 'warn' | 'error'

let alsoToConsole = false

/** Callers begin with a bracketed tag that names their source. */
export const log = {
  info: (...values: unknown[]) => write('info', values),
  warn: (...values: unknown[]) => write('warn', values),
  error: (...values: unknown[]) => write('error', values),
}

export function logFilePath(): string {
  return path.join(logFolder(), 'main.log')
}

/** A development run shows the same lines in the terminal. */
export function logToConsole(): void {
  alsoToConsole = true
}

function write(level: Level, values: unknown[]): void {
  const now = new Date()
  const line = `[${todayLocal(now)} ${timeOfDay(now)}] [${level}] ${values.map(asText).join(' ')}`
  if (alsoToConsole) console.log(line)
  try {
    const file = logFilePath()
    fs.mkdirSync(path.dirname(file), { recursive: true })
    if ((fs.statSync(file, { throwIfNoEntry: false })?.size ?? 0) >= MAX_LOG_BYTES) moveAside(file)
    fs.appendFileSync(file, `${line}\n`)
  } catch (error) {
    // A full disk must not stop the work that is being logged.
    console.error(line, error)
  }
}

function moveAside(file: string): void {
  try {
    fs.renameSync(file, path.join(path.dirname(file), 'main.old.log'))
  } catch {
    // On Windows another program may be reading it. It can grow until the next line.
  }
}

function asText(value: unknown): string {
  return typeof value === 'string' ? value : inspect(value, { depth: 4, breakLength: Number.POSITIVE_INFINITY })
}
