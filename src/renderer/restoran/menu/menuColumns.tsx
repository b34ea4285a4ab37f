import type { MenuCategory, MenuItemRow, MoveDirection } from '../../../shared/api/restoran'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import type { VatSettings } from '../../kit/useVatSettings'
import { formatCurrency } from '../../utils/money'
import { formatPercent, formatRate } from '../../utils/parseNumber'

const MOVES = [
  ['top', '⤒'],
  ['up', '▲'],
  ['down', '▼'],
] as const

interface ItemActions {
  isBusy: boolean
  move: (item: MenuItemRow, direction: MoveDirection) => void
  edit: (item: MenuItemRow) => void
  remove: (item: MenuItemRow) => void
}

export function menuColumns(
  categories: readonly MenuCategory[],
  vat: VatSettings | undefined,
  actions: ItemActions,
): Column<MenuItemRow>[] {
  const vatColumn: Column<MenuItemRow> = {
    key: 'vat',
    header: 'restoran.menu_col_vat',
    cell: item => {
      const rate = item.vat_rate ?? item.product_vat_rate
      return rate === null
        ? t('restoran.menu_vat_default_short', { rate: formatRate(vat!.defaultRate) })
        : formatPercent(rate)
    },
    kind: 'number',
  }
  return [
    { key: 'name', header: 'restoran.menu_field_name', cell: item => item.name, kind: 'grow' },
    {
      key: 'category',
      header: 'restoran.menu_field_category',
      cell: item => categories.find(({ id }) => id === item.category_id)?.name ?? t('restoran.menu_uncategorized'),
      kind: 'cut',
    },
    {
      key: 'price',
      header: 'restoran.menu_field_price',
      cell: item => formatCurrency(item.price_kurus),
      kind: 'amount',
    },
    ...(vat?.isEnabled ? [vatColumn] : []),
    {
      key: 'stock',
      header: 'restoran.menu_col_stock',
      cell: item =>
        item.stock_linked
          ? t('restoran.menu_stock_linked', { name: item.product_name })
          : t('restoran.menu_stock_unlinked'),
      kind: 'grow',
      tone: item => (item.stock_linked ? undefined : 'muted'),
    },
    {
      key: 'actions',
      header: 'common.actions',
      cell: item => <ItemButtons item={item} {...actions} />,
      kind: 'number',
    },
  ]
}

function ItemButtons({ item, isBusy, move, edit, remove }: ItemActions & { item: MenuItemRow }) {
  return (
    <>
      {MOVES.map(([direction, sign]) => (
        <button
          key={direction}
          type="button"
          className="btn"
          title={t(`restoran.menu_move_${direction}`)}
          aria-label={`${t(`restoran.menu_move_${direction}`)} ${item.name}`}
          // It keeps the focus, so that an item can be walked up the list.
          aria-disabled={isBusy}
          onClick={() => move(item, direction)}
        >
          {sign}
        </button>
      ))}
      <button type="button" className="btn" onClick={() => edit(item)}>
        {t('common.edit')}
      </button>
      <button type="button" className="btn danger" onClick={() => remove(item)}>
        {t('common.delete')}
      </button>
    </>
  )
}
