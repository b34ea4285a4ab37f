import fs from 'node:fs'
import fc from 'fast-check'
import { setDataFolder } from '../../desktop/paths'
import { getDatabase } from '../database/db'
import { anyUserStep, savedSoFar, takeUserStep } from './userSteps'

// Books without pause until it is killed, and says after each step at once what is saved by then.

setDataFolder(process.argv[2]!)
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
