/** A photo weighs up to 15 MiB and shares one pipe with every other request, so only a few are read at a time. */

export type Purpose = 'viewer' | 'thumbnail'

const AT_ONCE: Record<Purpose, number> = { viewer: 1, thumbnail: 2 }
const running: Record<Purpose, number> = { viewer: 0, thumbnail: 0 }
const waiting: Record<Purpose, Set<() => Promise<void>>> = { viewer: new Set(), thumbnail: new Set() }

/** Runs `work` in its turn, unless the answered function takes it back before. `work` must not fail. */
export function enqueue(purpose: Purpose, work: () => Promise<void>): () => void {
  waiting[purpose].add(work)
  startNext()
  return () => void waiting[purpose].delete(work)
}

function startNext(): void {
  start('viewer')
  if (running.viewer === 0) start('thumbnail')
}

function start(purpose: Purpose): void {
  for (const work of waiting[purpose]) {
    if (running[purpose] === AT_ONCE[purpose]) return
    waiting[purpose].delete(work)
    running[purpose]++
    void work().finally(() => {
      running[purpose]--
      startNext()
    })
  }
}
