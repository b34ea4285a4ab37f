import fs from 'node:fs'
import path from 'node:path'
import fc from 'fast-check'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { getDatabase } from '../database/db'
import { anyUserStep, savedSoFar, takeUserStep } from './userSteps'

// Books without pause until it is killed, and says after each step at once what is saved by then.

const folder = process.argv[2]!
setDataFolder(folder)
setLogFolder(path.join(folder, 'logs'))
getDatabase()

for (;;) {
  for (const step of fc.sample(anyUserStep, 1_000)) {
    try {
      takeUserStep(step)
    } catch {
      // Refused: the next step is as good.
    }
    // Not through a stream: what waits in one would be lost with the process.
    fs.writeSync(1, `${JSON.stringify(savedSoFar())}\n`)
  }
}
