import type { OpenTab, OpenTabDetail, TabLine } from '../../../../shared/api/restoran'
import { inTransaction } from '../../../database/db'
import { type TextKey, t } from '../../../i18n'
import { getEditableItem, remainingKurusOf, requireOpenTab, requireTab, updateTab } from './tabRows'
import { detailOf } from './views'

/**
 * The frame of every change to an open tab: all or nothing, and never so that less is owed than the deposits have
 * paid. The answer is the fresh tab together with what `change` returns.
 */
export function changeTab<Extra>(
  tabId: number,
  change: (tab: OpenTab) => Extra,
  uncoveredKey: TextKey = 'restoran.err_edit_below_payments',
): OpenTabDetail & Extra {
  return inTransaction(() => {
    const tab = requireOpenTab(tabId)
    const remainingBeforeKurus = remainingKurusOf(tabId)
    const extra = change(tab)
    touchTab(tabId)
    const detail = freshDetail(tabId)
    assertRemainingCoversPayments(detail, remainingBeforeKurus, uncoveredKey)
    return { ...detail, ...extra }
  })
}

export function changeLine(itemId: number, change: (line: TabLine) => void, uncoveredKey?: TextKey): OpenTabDetail {
  const line = getEditableItem(itemId)
  return changeTab(line.open_tab_id, () => change(line), uncoveredKey)
}

export function freshDetail(tabId: number): OpenTabDetail {
  return detailOf(requireTab(tabId))
}

/** Money moves only on the amount that the screen showed: another device or an earlier click may have changed it. */
export function assertExpectedKurus(expectedKurus: unknown, actualKurus: number): void {
  if ((expectedKurus ?? actualKurus) !== actualKurus) throw new Error(t('restoran.stale_amount_error'))
}

function touchTab(tabId: number): void {
  updateTab(tabId, {})
}

/** A tab that an earlier release left overpaid still takes every change that doesn't make it worse. */
function assertRemainingCoversPayments(tab: OpenTabDetail, remainingBeforeKurus: number, key: TextKey): void {
  if (tab.remaining_kurus < Math.min(0, remainingBeforeKurus)) throw new Error(t(key))
}
