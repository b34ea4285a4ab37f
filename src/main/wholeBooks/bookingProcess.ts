import fs from 'node:fs'
import path from 'node:path'
import fc from 'fast-check'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { AREAS } from './areas'
import { anyStepOf, savedSoFar, takeStep } from './books'

// Books without pause until it is killed, and says after each step at once what is saved by then.

const folder = process.argv[2]!
setDataFolder(folder)
setLogFolder(path.join(folder, 'logs'))

for (;;) {
  for (const step of fc.sample(anyStepOf(AREAS), 1_000)) {
    await takeStep(AREAS, step)
    // Not through a stream: what waits in one would be lost with the process.
    fs.writeSync(1, `${JSON.stringify(savedSoFar())}\n`)
  }
}
