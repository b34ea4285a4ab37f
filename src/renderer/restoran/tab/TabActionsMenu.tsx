import { sumOf } from '../../../shared/arithmetic'
import { lineHasDiscount } from '../../../shared/tabLineMoney'
import { api } from '../../api'
import { useT } from '../../i18n'
import { DropMenu } from '../../kit/DropMenu'
import { DiscountDialog } from '../dialogs/discountDialogs'
import { ReasonDialog } from '../dialogs/noteDialogs'
import { MergeDialog, MoveDialog } from '../dialogs/tableDialogs'
import { unpaidLines, useEditor } from './editor'

/** What is done to the tab as a whole. */
export function TabActionsMenu() {
  const t = useT()
  const { tab, action, show, changeOnce, openDialog, leave } = useEditor()
  const { tabs, discounts } = api.restoran
  const unpaid = unpaidLines(tab)
  const discountable = unpaid.filter(line => !line.is_comp)

  const merge = () =>
    action.run(async () => {
      const others = (await tabs.list()).filter(other => other.id !== tab.id)
      openDialog(<MergeDialog targets={others} />)
    }, 'restoran.action_error')

  const discount = () =>
    openDialog(
      <DiscountDialog
        title={t('restoran.discount_tab_title')}
        maxKurus={sumOf(discountable, line => line.gross_kurus)}
        onConfirm={input => discounts.setOnTab(tab.id, input).then(show)}
      />,
    )

  const comp = () =>
    openDialog(
      <ReasonDialog
        title={t('restoran.comp_tab_action')}
        message={t('restoran.comp_tab_confirm')}
        label={t('restoran.comp_note')}
        confirmText={t('restoran.comp_confirm')}
        onConfirm={note => discounts.compTab(tab.id, { note }).then(show)}
      />,
    )

  const cancel = () =>
    openDialog(
      <ReasonDialog
        title={t('restoran.cancel_tab')}
        message={t('restoran.cancel_confirm')}
        confirmText={t('restoran.cancel_tab')}
        onConfirm={reason => tabs.cancel(tab.id, reason).then(leave)}
      />,
    )

  return (
    <DropMenu
      label={t('restoran.side_group_tab')}
      items={[
        { key: 'move', label: t('restoran.move_table'), onSelect: () => openDialog(<MoveDialog />) },
        { key: 'merge', label: t('restoran.merge_tabs'), disabled: action.isBusy, onSelect: merge },
        {
          key: 'discount',
          label: t('restoran.discount_tab_action'),
          disabled: discountable.length === 0,
          onSelect: discount,
        },
        { key: 'comp', label: t('restoran.comp_tab_action'), disabled: unpaid.length === 0, onSelect: comp },
        {
          key: 'clear',
          label: t('restoran.discount_clear_tab'),
          hidden: !unpaid.some(lineHasDiscount),
          disabled: action.isBusy,
          onSelect: () => changeOnce(() => discounts.clearTab(tab.id)),
        },
        { key: 'cancel', label: t('restoran.cancel_tab'), isDanger: true, onSelect: cancel },
      ]}
    />
  )
}
