import { useCallback, useEffect, useRef, useState } from 'react'
import type { CashListFilters, CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import { type LoadedRequest, useRequest } from '../kit/useRequest'

/** The newest rows show at once; ten years of them follow in parts, so that nothing stands still meanwhile. */
const FIRST_PART = 2_000
const NEXT_PART = 20_000

interface CashRows {
  /** The filters, as text, that the rows were asked with. */
  question: string
  rows: CashListRow[]
}

export function useCashRows(filters: CashListFilters): LoadedRequest<CashListRow[]> {
  const question = JSON.stringify(filters)
  const [firstRows, setFirstRows] = useState<CashRows>()
  const newestTurn = useRef(0)
  useEffect(
    () => () => {
      newestTurn.current++
    },
    [],
  )

  const loadAll = useCallback(async (filters: CashListFilters): Promise<CashRows> => {
    // Parts that nobody waits for any more would keep the core from answering what the user does next.
    const turn = ++newestTurn.current
    const question = JSON.stringify(filters)
    let part = await api.kasa.list(filters, { limit: FIRST_PART })
    let rows = part
    if (part.length === FIRST_PART && turn === newestTurn.current) setFirstRows({ question, rows })
    for (let limit = FIRST_PART; part.length === limit && turn === newestTurn.current; ) {
      const { transaction_date, id } = part[part.length - 1]!
      limit = NEXT_PART
      part = await api.kasa.list(filters, { limit, after: { transaction_date, id } })
      rows = rows.concat(part)
    }
    return { question, rows }
  }, [])

  const whole = useRequest(loadAll, [filters], 'kasa.load_error')
  // After a change the list stays complete until it has been read again; only other filters start from the top.
  const isWhole = whole.data?.question === question || firstRows?.question !== question
  return { ...whole, data: isWhole ? whole.data?.rows : firstRows?.rows }
}
