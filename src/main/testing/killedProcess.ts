import { spawn } from 'node:child_process'
import { once } from 'node:events'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/**
 * Lets a script of this folder do its work in a process of its own, and kills that after a time, or else when the work
 * is done. The script says when it is ready, waits for a word to begin, and says when it is done.
 */
export async function workUntilKilled(script: string, args: string[], killAfterMs?: number): Promise<void> {
  const file = path.join(import.meta.dirname, script)
  const child = spawn(process.execPath, ['--import', 'tsx', file, ...args], {
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  })
  const ended = once(child, 'exit')
  await once(child, 'message')
  child.send('begin')
  await Promise.race([ended, killAfterMs === undefined ? once(child, 'message') : wait(killAfterMs)])
  child.kill('SIGKILL')
  await ended
}
