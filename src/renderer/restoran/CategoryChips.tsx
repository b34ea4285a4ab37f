import type { ReactNode } from 'react'
import type { MenuCategory } from '../../shared/api/restoran'
import { useT } from '../i18n'
import { type CategoryFilter, categoryColor } from './categories'

interface CategoryChipsProps {
  categories: readonly MenuCategory[]
  offersUncategorized: boolean
  value: CategoryFilter
  onChange: (filter: CategoryFilter) => void
  /** Follows the last chip. */
  children?: ReactNode
}

export function CategoryChips({ categories, offersUncategorized, value, onChange, children }: CategoryChipsProps) {
  const t = useT()
  const chip = (filter: CategoryFilter, label: string, color?: string) => (
    <button
      key={filter}
      type="button"
      className={color ? 'chip cat' : 'chip'}
      style={color ? { '--cat': color } : undefined}
      aria-pressed={filter === value}
      onClick={() => onChange(filter)}
    >
      {label}
    </button>
  )
  return (
    <div className="chips">
      {chip('all', t('restoran.menu_all'))}
      {categories.map(({ id, name }) => chip(String(id), name, categoryColor(categories, id)))}
      {offersUncategorized && chip('none', t('restoran.menu_uncategorized'), categoryColor(categories, null))}
      {children}
    </div>
  )
}
