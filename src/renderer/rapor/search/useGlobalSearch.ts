import { useEffect, useState } from 'react'
import { type SearchResult, searchTextOf } from '../../../shared/api/rapor/search'
import { api } from '../../api'

const PAUSE_MS = 250

interface Answer {
  query: string | null
  results: SearchResult[]
  hasFailed: boolean
}

type SearchStatus = 'hint' | 'searching' | 'error' | 'answered'

const NOTHING_ASKED: Answer = { query: null, results: [], hasFailed: false }

/** Asks after a pause in typing. The last results stay until the next ones are there. */
export function useGlobalSearch(text: string): { results: SearchResult[]; status: SearchStatus } {
  const query = searchTextOf(text)
  const [answer, setAnswer] = useState(NOTHING_ASKED)

  useEffect(() => {
    if (query === null) return setAnswer(NOTHING_ASKED)
    let isCurrent = true
    const timer = setTimeout(async () => {
      const results = await api.rapor.search(query).catch(() => null)
      if (isCurrent) setAnswer({ query, results: results ?? [], hasFailed: results === null })
    }, PAUSE_MS)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [query])

  return { results: answer.results, status: statusOf(query, answer) }
}

function statusOf(query: string | null, answer: Answer): SearchStatus {
  if (query === null) return 'hint'
  if (query !== answer.query) return 'searching'
  return answer.hasFailed ? 'error' : 'answered'
}
