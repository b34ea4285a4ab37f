import { useState } from 'react'

/** One id for every attempt of a dialog: the core writes once, even if an answer is lost and the user saves again. */
export function useRequestId(): string {
  return useState(makeRequestId)[0]
}

function makeRequestId(): string {
  return crypto.randomUUID?.() ?? `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`
}
