const MIN_QUERY_LENGTH = 2
export const MAX_QUERY_LENGTH = 100

export interface SearchResult {
  type: 'cari' | 'check' | 'product' | 'sale' | 'purchase' | 'tour' | 'hotel' | 'visa' | 'property' | 'tab'
  id: number
  title: string
  subtitle: string
  /** The page that holds the record. */
  navigateTo: 'cari' | 'cek' | 'stok' | 'satis' | 'alis' | 'turizm' | 'emlak' | 'restoran'
}

/** What is searched for of a typed text; null while that is too short. */
export function searchTextOf(typed: string): string | null {
  const text = typed.trim().slice(0, MAX_QUERY_LENGTH).trim()
  return text.length < MIN_QUERY_LENGTH ? null : text
}
