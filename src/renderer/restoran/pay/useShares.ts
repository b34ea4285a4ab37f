import { useEffect, useState } from 'react'
import type { OpenTabDetail, TabPaymentType } from '../../../shared/api/restoran'
import { MIN_EQUAL_SPLIT_PEOPLE } from '../../../shared/api/restoran/tabMoney'
import { sumOf } from '../../../shared/arithmetic'
import { api } from '../../api'
import type { ActionState } from '../../kit/useAction'
import { useLatest } from '../../kit/useLatest'
import { failureText } from '../tab/editor'

export interface Share {
  /** Stays with the share when others are dropped from the list. */
  id: number
  amountKurus: number
  type: TabPaymentType
  isTaken: boolean
}

/** The shares of an equal split. When the tab changes, those not yet taken divide what remains of it anew. */
export function useShares(tab: OpenTabDetail, { isBusy, setError }: ActionState) {
  const [shares, setShares] = useState<Share[]>([])
  const [isReslicing, setIsReslicing] = useState(false)
  const [wereResliced, setWereResliced] = useState(false)
  const latest = useLatest(shares)
  const { id: tabId, remaining_kurus: remainingKurus } = tab

  // Not while a share is being taken: it lowers the remaining amount by its own, and the others still fit.
  useEffect(() => {
    const open = latest.current.filter(share => !share.isTaken)
    if (isBusy || remainingKurus <= 0 || open.length === 0 || sumOfShares(open) === remainingKurus) return
    let isWanted = true
    setIsReslicing(true)
    sliceRemaining({ tabId, remainingKurus, people: open.length })
      .then(amounts => {
        if (!isWanted || amounts.join() === open.map(share => share.amountKurus).join()) return
        setShares(before => withAmounts(before, amounts))
        setWereResliced(true)
      })
      .catch(failure => isWanted && setError(failureText(failure)))
      .finally(() => isWanted && setIsReslicing(false))
    return () => {
      isWanted = false
      setIsReslicing(false)
    }
  }, [tabId, remainingKurus, isBusy, setError, latest])

  return {
    shares,
    isReslicing,
    wereResliced,
    start: (amounts: number[]) => {
      setShares(amounts.map((amountKurus, id) => ({ id, amountKurus, type: 'cash', isTaken: false })))
      setWereResliced(false)
    },
    update: (id: number, changes: Partial<Share>) =>
      setShares(before => before.map(share => (share.id === id ? { ...share, ...changes } : share))),
  }
}

export function sumOfShares(shares: readonly Share[]): number {
  return sumOf(shares, share => share.amountKurus)
}

/** Nobody pays less than a kuruş, so there may be fewer amounts than people. */
async function sliceRemaining(split: { tabId: number; remainingKurus: number; people: number }): Promise<number[]> {
  const count = Math.min(split.people, split.remainingKurus)
  if (count < MIN_EQUAL_SPLIT_PEOPLE) return [split.remainingKurus]
  return (await api.restoran.payments.equalSplit(split.tabId, count)).slices
}

/** The open shares take the amounts in their order; those left without one are dropped. */
function withAmounts(shares: readonly Share[], amounts: readonly number[]): Share[] {
  const left = [...amounts]
  return shares.flatMap(share => {
    const amountKurus = share.isTaken ? share.amountKurus : left.shift()
    return amountKurus === undefined ? [] : [{ ...share, amountKurus }]
  })
}
