import { useCallback, useState } from 'react'
import type { CashListFilters, CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import { useLatest } from '../kit/useLatest'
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
  const newestQuestion = useLatest(question)
  const [firstRows, setFirstRows] = useState<CashRows>()

  const loadAll = useCallback(
    async (filters: CashListFilters): Promise<CashRows> => {
      const question = JSON.stringify(filters)
      let part = await api.kasa.list(filters, { limit: FIRST_PART })
      let rows = part
      if (part.length === FIRST_PART) setFirstRows({ question, rows })
      for (let limit = FIRST_PART; part.length === limit && question === newestQuestion.current; ) {
        const { transaction_date, id } = part[part.length - 1]!
        limit = NEXT_PART
        part = await api.kasa.list(filters, { limit, after: { transaction_date, id } })
        rows = rows.concat(part)
      }
      return { question, rows }
    },
    [newestQuestion],
  )

  const whole = useRequest(loadAll, [filters], 'kasa.load_error')
  // After a change the list stays complete until it has been read again; only other filters start from the top.
  const isWhole = whole.data?.question === question || firstRows?.question !== question
  return { ...whole, data: isWhole ? whole.data?.rows : firstRows?.rows }
}
