import { type KeyboardEvent as FieldKey, useEffect, useId, useState } from 'react'
import { flushSync } from 'react-dom'
import { MAX_QUERY_LENGTH, type SearchResult } from '../../../shared/api/rapor/search'
import type { PageKey } from '../../frame/pages'
import { useT } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { TextInput } from '../../kit/inputs'
import { SEARCH_GROUP_ORDER } from '../../utils/labels'
import { isShortcut } from '../../utils/shortcuts'
import { useGlobalSearch } from './useGlobalSearch'
import './search.css'

/** Finds a record of any area with Ctrl+K, and leads to its page. */
export function GlobalSearch({ onNavigate }: { onNavigate: (page: PageKey) => void }) {
  const [isOpen, setIsOpen] = useState(false)

  useEffect(() => {
    // The window has prevented the key's default already, so that says nothing here.
    const toggle = (event: KeyboardEvent) => {
      if (!isShortcut(event, 'k')) return
      event.preventDefault()
      if (!event.repeat) setIsOpen(isOpen => !isOpen)
    }
    window.addEventListener('keydown', toggle, true)
    return () => window.removeEventListener('keydown', toggle, true)
  }, [])

  const choose = (result: SearchResult) => {
    // The focus must be back in its field before a question about unsaved input notes where to return it.
    flushSync(() => setIsOpen(false))
    onNavigate(result.navigateTo)
  }
  return isOpen && <SearchDialog onChoose={choose} onClose={() => setIsOpen(false)} />
}

function SearchDialog({ onChoose, onClose }: { onChoose: (result: SearchResult) => void; onClose: () => void }) {
  const t = useT()
  const listId = useId()
  const [text, setText] = useState('')
  const { results, status } = useGlobalSearch(text)
  const groups = groupsOf(results)
  const found = groups.flatMap(group => group.results)
  // A new answer doesn't hold the result that was pointed at, so it starts at its first.
  const [pointedAt, setPointedAt] = useState<SearchResult>()
  const active = found.find(result => result === pointedAt) ?? found[0]
  const idOf = (result: SearchResult) => `${listId}-${result.type}-${result.id}`

  useEffect(() => {
    if (active) document.getElementById(idOf(active))?.scrollIntoView?.({ block: 'nearest' })
  }, [active])

  const onKeyDown = (event: FieldKey) => {
    if (!['ArrowDown', 'ArrowUp', 'Enter', 'Tab'].includes(event.key)) return
    event.preventDefault()
    if (!active) return
    if (event.key === 'Enter') onChoose(active)
    if (event.key === 'ArrowDown') setPointedAt(found[found.indexOf(active) + 1])
    if (event.key === 'ArrowUp') setPointedAt(found.at(found.indexOf(active) - 1))
  }

  return (
    <Dialog isHigh size="large" label={t('globalSearch.aria_label')} onClose={onClose}>
      <TextInput
        role="combobox"
        autoComplete="off"
        maxLength={MAX_QUERY_LENGTH}
        placeholder={t('globalSearch.placeholder')}
        aria-label={t('globalSearch.aria_label')}
        aria-autocomplete="list"
        aria-controls={listId}
        aria-expanded={active !== undefined}
        aria-activedescendant={active && idOf(active)}
        value={text}
        onChange={setText}
        onKeyDown={onKeyDown}
      />
      <p className={status === 'error' ? 'search-status out' : 'search-status muted'} role="status">
        {status === 'answered' ? !active && t('globalSearch.empty') : t(`globalSearch.${status}`)}
      </p>
      <div
        id={listId}
        className="menu search-results"
        role="listbox"
        aria-label={t('globalSearch.results_label')}
        hidden={!active}
        // The keys stay with the field.
        onMouseDown={event => event.preventDefault()}
      >
        {groups.map(({ type, results }) => (
          // biome-ignore lint/a11y/useSemanticElements: a list box holds no fieldsets
          <div key={type} role="group" aria-label={t(`globalSearch.groups.${type}`)}>
            <h3 role="presentation">{t(`globalSearch.groups.${type}`)}</h3>
            {results.map(result => (
              // biome-ignore lint/a11y: the field has the focus and the keys
              <div
                key={result.id}
                id={idOf(result)}
                role="option"
                aria-selected={result === active}
                onMouseMove={() => setPointedAt(result)}
                onClick={() => onChoose(result)}
              >
                <span title={result.title}>{result.title}</span>
                {result.subtitle && <small title={result.subtitle}>{result.subtitle}</small>}
              </div>
            ))}
          </div>
        ))}
      </div>
      <p className="hint">{t('globalSearch.footer')}</p>
    </Dialog>
  )
}

function groupsOf(results: SearchResult[]) {
  const groups = SEARCH_GROUP_ORDER.map(type => ({ type, results: results.filter(result => result.type === type) }))
  return groups.filter(group => group.results.length > 0)
}
