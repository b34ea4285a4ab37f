import os from 'node:os'
import path from 'node:path'
import program from '../../package.json'

export const PROGRAM_NAME = program.productName
export const PROGRAM_VERSION = program.version

let chosenDataFolder: string | null = null
let chosenLogFolder: string | null = null

/** The folder where this operating system keeps the data of a user's programs. */
export function appDataFolder(): string {
  switch (process.platform) {
    case 'win32':
      return process.env.APPDATA || path.join(os.homedir(), 'AppData', 'Roaming')
    case 'darwin':
      return path.join(os.homedir(), 'Library', 'Application Support')
    default:
      return process.env.XDG_CONFIG_HOME || path.join(os.homedir(), '.config')
  }
}

export function dataFolder(): string {
  return chosenDataFolder ?? path.join(appDataFolder(), PROGRAM_NAME)
}

/** Must be called before anything reads the data folder or takes the program's lock. */
export function setDataFolder(folder: string): void {
  chosenDataFolder = path.resolve(folder)
}

export function logFolder(): string {
  if (chosenLogFolder) return chosenLogFolder
  if (process.platform === 'darwin') return path.join(os.homedir(), 'Library', 'Logs', PROGRAM_NAME)
  return path.join(appDataFolder(), PROGRAM_NAME, 'logs')
}

export function setLogFolder(folder: string): void {
  chosenLogFolder = path.resolve(folder)
}
