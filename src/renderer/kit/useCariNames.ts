import { useSyncExternalStore } from 'react'
import type { CariName } from '../../shared/api/cari'
import { api } from '../api'

interface CariNames {
  /** Inactive accounts too, the newest first; empty until the answer is there. */
  names: readonly CariName[]
  hasFailed: boolean
  isLoading: boolean
}

const UNKNOWN: CariNames = { names: [], hasFailed: false, isLoading: true }
let current = UNKNOWN
let newestTurn = 0
const listeners = new Set<() => void>()

/** The accounts' names. All pickers on the screen share one answer, which is forgotten with the last of them. */
export function useCariNames(): CariNames {
  return useSyncExternalStore(subscribe, () => current)
}

/** Offers a new account in the pickers that are on the screen. */
export function addCariName(account: CariName): void {
  if (listeners.size > 0) publish({ ...current, names: [account, ...current.names] })
}

function subscribe(listener: () => void): () => void {
  if (listeners.size === 0 || current.hasFailed) void load()
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    newestTurn++
    current = UNKNOWN
  }
}

async function load(): Promise<void> {
  const turn = ++newestTurn
  const names = await api.cari.listNames().catch(() => undefined)
  if (turn === newestTurn) publish({ names: names ?? current.names, hasFailed: !names, isLoading: false })
}

function publish(next: CariNames): void {
  current = next
  for (const listener of listeners) listener()
}
