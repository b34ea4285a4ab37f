import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { Area } from './area'
import { AREAS } from './areas'
import { all, idsOf } from './choices'
import { checkOwnedRows, ownerFaults } from './owners'
import { isAccepted } from './page'
import { checkReports } from './reports'

/** The areas together: their steps in any order, and what must hold in any books, whatever users did to them. */

/** Plain data, so that a failing sequence can be read and shrunk. */
export interface UserStep {
  area: string
  do: string
  values: object
}

export function anyStepOf(areas: Record<string, Area>): fc.Arbitrary<UserStep> {
  return fc.oneof(
    ...Object.entries(areas).flatMap(([area, { steps }]) =>
      Object.entries(steps).map(([name, { values, weight }]) => ({
        weight,
        arbitrary: values.map(values => ({ area, do: name, values })),
      })),
    ),
  )
}

/** Answers whether the program has accepted the step. */
export function takeStep(areas: Record<string, Area>, step: UserStep): Promise<boolean> {
  return isAccepted(() => areas[step.area]!.steps[step.do]!.take(step.values))
}

export async function prepareBooks(): Promise<void> {
  for (const area of Object.values(AREAS)) await area.prepare?.()
}

/** The areas add everything up once more, row by row, so that a mistake in a service's query can't confirm itself. */
export async function checkBooks(areas: Record<string, Area> = AREAS): Promise<void> {
  const faults = Object.values(areas)
    .flatMap(area => Object.entries(area.faults ?? {}))
    .flatMap(([fault, sql]) => idsOf(sql).map(id => `${fault}: ${id}`))
  assert.deepEqual([...faults, ...ownerFaults()], [])
  for (const area of Object.values(areas)) await area.check?.()
}

/** All of `checkBooks`, and what takes too long to do after every step. */
export async function auditBooks(): Promise<void> {
  await checkBooks()
  await checkReports()
  await checkOwnedRows()
  checkLinks()
}

export function checkLinks(): void {
  assert.deepEqual(all('PRAGMA foreign_key_check'), [], 'rows that point nowhere')
}

/** Each thing on the road that owns it; only the opening balances are left. */
export async function takeEverythingBack(): Promise<void> {
  for (const area of Object.values(AREAS).reverse()) await area.takeBack?.()
}

/** How many records each ledger has, and how many of them were taken back. Nothing is removed, so both only grow. */
export function savedSoFar(): number[] {
  return Object.values(AREAS)
    .flatMap(area => Object.entries(area.ledgers ?? {}))
    .flatMap(([ledger, isTakenBack]) =>
      Object.values(all<object>(`SELECT COUNT(*), TOTAL(${isTakenBack}) FROM ${ledger}`)[0]!),
    )
}
