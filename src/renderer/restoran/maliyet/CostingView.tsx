import { Fragment, useState } from 'react'
import { useT } from '../../i18n'
import { ChoiceButtons } from '../../kit/ChoiceButtons'
import { useConfirm } from '../../kit/useConfirm'
import { optionList } from '../../utils/labels'
import { ExcelImportPanel } from '../excel/ExcelImportPanel'
import { CostProductsTable } from './CostProductsTable'
import { ExpensesManager } from './ExpensesManager'
import { IngredientsManager } from './IngredientsManager'
import { RecipeEditor, type RecipeTarget } from './RecipeEditor'

const VIEWS = optionList([
  ['urunler', 'restoran.maliyet_view_products'],
  ['receteler', 'restoran.maliyet_view_recipes'],
  ['malzemeler', 'restoran.maliyet_view_ingredients'],
  ['giderler', 'restoran.maliyet_view_expenses'],
])

type View = (typeof VIEWS)[number]['value']

/** Only the chosen view exists; it loads its data afresh each time, and after an import. */
export function CostingView() {
  const t = useT()
  const [{ view, target }, show] = useState<{ view: View; target?: RecipeTarget }>({ view: 'urunler' })
  const [importCount, setImportCount] = useState(0)
  const { leave, dialog } = useConfirm()

  const startAnew = () => {
    show(shown => ({ view: shown.view }))
    setImportCount(count => count + 1)
  }
  const viewChoice = (
    <ChoiceButtons
      label={t('restoran.tab_cost')}
      options={VIEWS}
      value={view}
      onChange={next => next !== view && leave(() => show({ view: next }))}
    />
  )
  return (
    <>
      <ExcelImportPanel workbook="maliyet" start={viewChoice} beforeImport={leave} onImported={startAnew} />
      <Fragment key={importCount}>
        {view === 'urunler' && <CostProductsTable onOpen={target => show({ view: 'receteler', target })} />}
        {view === 'receteler' && <RecipeEditor target={target} />}
        {view === 'malzemeler' && <IngredientsManager />}
        {view === 'giderler' && <ExpensesManager />}
      </Fragment>
      {dialog}
    </>
  )
}
