import { useId, useRef } from 'react'
import { flushSync } from 'react-dom'
import type { Ingredient } from '../../../shared/api/restoran'
import { type LineUnit, lineUnitsFor } from '../../../shared/costRules'
import { type TextKey, useT } from '../../i18n'
import { QuantityInput, Select } from '../../kit/inputs'
import { SearchSelect } from '../../kit/SearchSelect'
import type { FieldBinding } from '../../kit/useForm'
import { recordOption, withStoredOption } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { DASH, unitOption } from './figures'
import { emptyLine, faultyField, type LineValues } from './recipeValues'

interface RecipeLinesProps extends FieldBinding<LineValues[]> {
  ingredients: readonly Ingredient[]
}

/** How much of each ingredient one product takes. */
export function RecipeLines({ value: lines, onChange, error, disabled, ingredients }: RecipeLinesProps) {
  const t = useT()
  const errorId = useId()
  const body = useRef<HTMLTableSectionElement>(null)
  const options = ingredients.map(recordOption)
  const chosen = new Set(lines.map(line => line.ingredient))
  const unitsOf = (ingredient: string) =>
    lineUnitsFor(ingredients.find(({ id }) => id === Number(ingredient))?.unit ?? 'kg')

  const replaceAndFocus = (next: LineValues[], index: number) => {
    flushSync(() => onChange(next))
    body.current?.children[Math.min(index, next.length - 1)]?.querySelector('input')?.focus()
  }

  const lineRow = (line: LineValues, index: number) => {
    const change = (changes: Partial<LineValues>) =>
      onChange(lines.with(index, { ...line, ...changes, amountKurus: null }))
    const control = (header: TextKey, field?: string) => ({
      disabled,
      'aria-label': `${t(header)} ${index + 1}`,
      ...(error && field && faultyField(line) === field && { 'aria-invalid': true, 'aria-describedby': errorId }),
    })
    const remove = () => replaceAndFocus(lines.length > 1 ? lines.toSpliced(index, 1) : [emptyLine(lines)], index)
    return (
      <tr key={line.key}>
        <td className="grow">
          <SearchSelect
            {...control('restoran.maliyet_col_ingredient', 'ingredient')}
            emptyLabel={t('restoran.maliyet_select_ingredient')}
            options={options.filter(({ value }) => value === line.ingredient || !chosen.has(value))}
            value={line.ingredient}
            onChange={ingredient => change({ ingredient, unit: unitsOf(ingredient)[0] })}
          />
        </td>
        <td className="num">
          <QuantityInput
            {...control('restoran.maliyet_col_quantity', 'quantity')}
            value={line.quantity}
            onChange={quantity => change({ quantity })}
          />
        </td>
        <td>
          <Select
            {...control('restoran.maliyet_field_unit')}
            options={withStoredOption(unitsOf(line.ingredient).map(unitOption), unitOption(line.unit))}
            value={line.unit}
            onChange={(unit: LineUnit) => change({ unit })}
          />
        </td>
        <td className="sum">{line.amountKurus === null ? DASH : formatCurrency(line.amountKurus)}</td>
        <td className="acts">
          <button {...control('common.delete')} type="button" className="btn danger" onClick={remove}>
            <span className="sign close">✕</span>
          </button>
        </td>
      </tr>
    )
  }

  return (
    <div className="wide cost-lines">
      <div className="table entry">
        <table>
          <thead>
            <tr>
              <th className="grow">{t('restoran.maliyet_col_ingredient')}</th>
              <th className="num">{t('restoran.maliyet_col_quantity')}</th>
              <th>{t('restoran.maliyet_field_unit')}</th>
              <th className="sum">{t('restoran.maliyet_col_line_amount')}</th>
              <th className="acts">
                <span className="hidden-text">{t('common.actions')}</span>
              </th>
            </tr>
          </thead>
          <tbody ref={body}>{lines.map(lineRow)}</tbody>
        </table>
      </div>
      {error && (
        <p className="error" id={errorId} role="alert">
          {error}
        </p>
      )}
      <button
        type="button"
        className="btn small"
        disabled={disabled}
        onClick={() => replaceAndFocus([...lines, emptyLine(lines)], lines.length)}
      >
        {t('restoran.maliyet_add_line')}
      </button>
      {ingredients.length === 0 && <p className="hint">{t('restoran.maliyet_no_ingredients_hint')}</p>}
    </div>
  )
}
