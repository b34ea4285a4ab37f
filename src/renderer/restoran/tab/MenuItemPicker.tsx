import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import type { MenuCategory, MenuItemRow } from '../../../shared/api/restoran'
import { MAX_ITEM_NOTE_LENGTH } from '../../../shared/api/restoran/tabs'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Fold } from '../../kit/Fold'
import { TextField } from '../../kit/fields'
import { TextInput } from '../../kit/inputs'
import { ONE_UNIT } from '../../utils/formatQuantity'
import { formatCurrency } from '../../utils/money'
import { CategoryChips } from '../CategoryChips'
import { categoryColor, findMenuItems } from '../categories'
import { moveBetweenTiles } from '../moveBetweenTiles'
import { QuickNoteChips } from '../QuickNoteChips'
import { AddFromStock } from './AddFromStock'
import { useEditor } from './editor'

interface MenuItemPickerProps {
  categories: readonly MenuCategory[]
  items: readonly MenuItemRow[]
  quickNotes: readonly string[]
}

/** One tap adds one unit of an item. */
export function MenuItemPicker({ categories, items, quickNotes }: MenuItemPickerProps) {
  const t = useT()
  const { tab, change } = useEditor()
  const [filter, setFilter] = useState('all')
  const [search, setSearch] = useState('')
  const [note, setNote] = useState('')
  const tiles = useRef<HTMLDivElement>(null)
  const shown = findMenuItems(items, { filter, search })
  // What another category or search finds is read from its beginning.
  useEffect(() => {
    if (tiles.current) tiles.current.scrollTop = 0
  }, [filter, search])

  const pick = async (item: MenuItemRow) => {
    const line = { menu_item_id: item.id, quantity_milliunit: ONE_UNIT, item_note: note.trim() || undefined }
    // Emptied at once, or a quick second tap would take the note along too.
    setNote('')
    if (!(await change(() => api.restoran.lines.add(tab.id, line)))) setNote(typed => typed || note)
  }

  const onSearchKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'ArrowDown') {
      event.preventDefault()
      tiles.current?.querySelector('button')?.focus()
    } else if (event.key === 'Enter' && shown.length === 1) {
      void pick(shown[0]!)
      setSearch('')
    }
  }

  if (items.length === 0) {
    return (
      <section className="pick">
        <p className="hint">{t('restoran.pick_empty')}</p>
        <footer>
          <AddFromStock />
        </footer>
      </section>
    )
  }
  return (
    <section className="pick">
      <header>
        <h3>{t('restoran.pick_title')}</h3> <p className="hint">{t('restoran.pick_hint')}</p>
      </header>
      <CategoryChips
        categories={categories}
        offersUncategorized={categories.length > 0 && items.some(item => item.category_id === null)}
        value={filter}
        onChange={setFilter}
      />
      <TextInput
        autoFocus
        type="search"
        placeholder={t('restoran.pick_search')}
        aria-label={t('restoran.pick_search')}
        value={search}
        onChange={setSearch}
        onKeyDown={onSearchKeyDown}
      />
      {shown.length === 0 && <p className="hint">{t('restoran.pick_no_match')}</p>}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the tiles inside */}
      <div ref={tiles} className="tiles" onKeyDown={moveBetweenTiles}>
        {shown.map((item, index) => (
          <button
            key={item.id}
            type="button"
            className="tile cat"
            style={{ '--cat': categoryColor(categories, item.category_id) }}
            // The whole menu is one stop on the Tab key's way to the bill.
            tabIndex={index === 0 ? 0 : -1}
            onClick={() => pick(item)}
          >
            <span>{item.name}</span>
            <span className="sum">{formatCurrency(item.price_kurus)}</span>
            <StockHint item={item} />
          </button>
        ))}
      </div>
      <footer>
        <NextItemNote note={note} onChange={setNote} quickNotes={quickNotes} />
        <AddFromStock />
      </footer>
    </section>
  )
}

function StockHint({ item: { stock_linked, stock_milliunit } }: { item: MenuItemRow }) {
  const t = useT()
  if (!stock_linked || stock_milliunit === null || stock_milliunit >= ONE_UNIT) return null
  if (stock_milliunit > 0) return <small className="alert">{t('restoran.pick_stock_low')}</small>
  return <small className="out">{t('restoran.pick_stock_out')}</small>
}

interface NextItemNoteProps {
  note: string
  onChange: (note: string) => void
  quickNotes: readonly string[]
}

/** It can't be folded away while it holds a note, which would else go to the kitchen unseen. */
function NextItemNote({ note, onChange, quickNotes }: NextItemNoteProps) {
  const t = useT()
  const [isUnfolded, setIsUnfolded] = useState(false)
  const isOpen = isUnfolded || note !== ''
  return (
    <>
      <Fold isOpen={isOpen} onToggle={() => setIsUnfolded(!isUnfolded || note !== '')}>
        {t('restoran.quicknote_toggle')}
      </Fold>
      {isOpen && (
        <div>
          <div className="bar">
            <TextField
              label={t('restoran.quicknote_field_label')}
              placeholder={t('restoran.quicknote_field_placeholder')}
              maxLength={MAX_ITEM_NOTE_LENGTH}
              value={note}
              onChange={onChange}
            />
            {note && (
              <button type="button" className="btn quiet small" onClick={() => onChange('')}>
                {t('restoran.quicknote_clear')}
              </button>
            )}
          </div>
          <QuickNoteChips labels={quickNotes} note={note} onChange={onChange} />
        </div>
      )}
    </>
  )
}
