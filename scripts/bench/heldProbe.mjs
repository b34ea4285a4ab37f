// Loaded into the core before the program: tells the bench the longest pause of its thread since the last question,
// or how much memory it holds once its garbage is collected.
import { isMainThread } from 'node:worker_threads'

let last = performance.now()
let longest = 0

function beat() {
  const now = performance.now()
  longest = Math.max(longest, now - last)
  last = now
}

if (isMainThread) {
  setInterval(beat, 1).unref()
  process.on('message', question => {
    if (question === 'memory?') {
      gc()
      return process.send(process.memoryUsage())
    }
    beat()
    process.send(longest)
    longest = 0
  })
  process.on('disconnect', () => process.kill(process.pid))
}
