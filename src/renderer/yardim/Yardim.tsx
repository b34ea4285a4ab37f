/*
 * Shows the help guide as foldable sections of foldable questions, with a search field above them.
 * The search text narrows the sections through `searchGuide` and, while it is not empty, also
 * holds each remaining section open. Sections and questions keep their own open state, which the
 * search never writes.
 */
import { useMemo, useRef, useState } from 'react'
import { useT } from '../i18n'
import { Fold } from '../kit/Fold'
import { TextInput } from '../kit/inputs'
import { type GuideText, HELP_SECTIONS, type HelpItemKeys, type HelpSectionKeys, useGuideText } from './guide'
import { searchGuide } from './searchGuide'

export function Yardim() {
  const t = useT()
  const text = useGuideText()
  const [search, setSearch] = useState('')
  const searchField = useRef<HTMLInputElement>(null)
  // `useGuideText` returns the same function for as long as the language stays, so the filter runs
  // again only on a new search text or language.
  const sections = useMemo(() => searchGuide(HELP_SECTIONS, text, search), [text, search])
  // The clear button disappears once the search is empty, so focus moves to the field instead of
  // being lost with it.
  const clear = () => {
    setSearch('')
    searchField.current?.focus()
  }
  return (
    <>
      <div>
        <h2>{text('page_title')}</h2>
        <p className="hint">{text('subtitle')}</p>
      </div>
      <div className="clearable">
        <TextInput
          ref={searchField}
          placeholder={text('search_placeholder')}
          aria-label={text('search_placeholder')}
          value={search}
          onChange={setSearch}
        />
        {search && (
          <button
            type="button"
            className="btn quiet icon small"
            aria-label={t('components.clear_search')}
            onClick={clear}
          >
            ✕
          </button>
        )}
      </div>
      {sections.map(section => (
        <HelpSection key={section.title} section={section} text={text} isForcedOpen={search !== ''} />
      ))}
      {sections.length === 0 && <p className="loading">{text('no_result')}</p>}
    </>
  )
}

interface HelpSectionProps {
  section: HelpSectionKeys
  text: GuideText
  /** While the user searches, nothing found may stay hidden. */
  isForcedOpen: boolean
}

function HelpSection({ section, text, isForcedOpen }: HelpSectionProps) {
  // Kept apart from `isForcedOpen`, so a section folded before a search is folded again after it.
  const [isOpen, setIsOpen] = useState(true)
  return (
    <section className="block">
      <h2>
        <Fold isOpen={isOpen || isForcedOpen} onToggle={() => setIsOpen(!isOpen)}>
          {text(section.title)}
        </Fold>
      </h2>
      {(isOpen || isForcedOpen) && section.items.map(item => <HelpItem key={item.question} item={item} text={text} />)}
    </section>
  )
}

function HelpItem({ item, text }: { item: HelpItemKeys; text: GuideText }) {
  // This state goes when the item is filtered out or its section folds, so the answer is closed
  // when the question returns.
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div>
      <Fold isOpen={isOpen} onToggle={() => setIsOpen(!isOpen)}>
        {text(item.question)}
      </Fold>
      {isOpen && <p className="prose">{text(item.answer)}</p>}
    </div>
  )
}
