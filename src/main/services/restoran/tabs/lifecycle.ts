import type { Done } from '../../../../shared/api/contract'
import type { OpenTabDetail } from '../../../../shared/api/restoran'
import { type Discarded, MAX_GUEST_COUNT, MIN_GUEST_COUNT, type TabInfo } from '../../../../shared/api/restoran/tabs'
import { isPlainObject } from '../../../../shared/api/rules'
import { timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { trimmedText } from '../../../utils/fields'
import { insertRow } from '../rows'
import { findTableNamed } from '../tableService'
import { optionalText, REASON, TAB_NOTE } from '../texts'
import { changeTab, freshDetail } from './change'
import {
  findOpenTabAt,
  getTabRow,
  isPaid,
  listActiveDeposits,
  listLiveLines,
  markedDeleted,
  requireOpenTab,
  updateLine,
  updateTab,
} from './tabRows'

/** A tab from its opening to every end that makes no sale. */

export function openTab(data: { table_no: string }): OpenTabDetail {
  const tableName = placeName(data.table_no)
  assertTableFree(tableName)
  return freshDetail(insertRow('open_tabs', { table_no: tableName, opened_at: timeStamp() }))
}

export function setTabInfo(tabId: number, data: TabInfo): OpenTabDetail {
  return changeTab(tabId, tab => {
    if (!isPlainObject(data)) throw new Error(t('restoran.err_note_invalid'))
    updateTab(tabId, {
      notes: data.notes === undefined ? tab.notes : optionalText(data.notes, TAB_NOTE),
      guest_count: data.guest_count === undefined ? tab.guest_count : checkedGuestCount(data.guest_count),
    })
  })
}

export function moveTab(tabId: number, newTableNo: string): OpenTabDetail {
  return changeTab(tabId, tab => {
    const tableName = placeName(newTableNo)
    if (tableName === tab.table_no) throw new Error(t('restoran.err_same_table'))
    assertTableFree(tableName, tabId)
    updateTab(tabId, { table_no: tableName })
  })
}

/** Only the live lines move: the source keeps its voided lines, its note and its guest count. */
export function mergeTabs(sourceTabId: number, targetTabId: number): OpenTabDetail {
  requireOpenTab(sourceTabId)
  return changeTab(targetTabId, () => {
    const both = [sourceTabId, targetTabId]
    if (sourceTabId === targetTabId) throw new Error(t('restoran.err_merge_same'))
    if (both.some(hasPaidLines)) throw new Error(t('restoran.err_merge_has_payments'))
    if (both.some(hasDeposits)) throw new Error(t('restoran.err_merge_has_deposits'))
    for (const line of listLiveLines(sourceTabId)) updateLine(line.id, { open_tab_id: targetTabId })
    updateTab(sourceTabId, { ...markedCancelled(), merged_into_tab_id: targetTabId })
  })
}

/** A table that was opened and left untouched shows free again, and never counts as a cancelled tab. */
export function discardEmptyTab(tabId: number): Discarded {
  const tab = getTabRow(tabId)
  const isUntouched =
    tab?.status === 'open' && !tab.notes?.trim() && !tab.guest_count && !hasLines(tabId) && !hasDeposits(tabId)
  if (isUntouched) updateTab(tabId, markedDeleted())
  return { success: true, discarded: isUntouched }
}

/** The waiter's way to free a table that was opened in error; a note or a guest count is no obstacle. */
export function releaseEmptyTab(tabId: number): Done {
  requireOpenTab(tabId)
  if (hasLines(tabId)) throw new Error(t('restoran.err_release_not_empty'))
  if (hasDeposits(tabId)) throw new Error(t('restoran.err_release_has_deposits'))
  updateTab(tabId, { ...markedCancelled(), ...markedDeleted(), cancel_reason: t('restoran.waiter_release_reason') })
  return { success: true }
}

/** The lines stay as they are, to show what was never paid. */
export function cancelTab(tabId: number, typedReason?: string | null): Done {
  requireOpenTab(tabId)
  const reason = optionalText(typedReason, REASON)
  if (hasPaidLines(tabId)) throw new Error(t('restoran.err_cancel_has_payments'))
  if (hasDeposits(tabId)) throw new Error(t('restoran.err_cancel_has_deposits'))
  updateTab(tabId, { ...markedCancelled(), cancel_reason: reason })
  return { success: true }
}

function markedCancelled(): { status: 'cancelled'; closed_at: string } {
  return { status: 'cancelled', closed_at: timeStamp() }
}

function hasLines(tabId: number): boolean {
  return listLiveLines(tabId).length > 0
}

function hasPaidLines(tabId: number): boolean {
  return listLiveLines(tabId).some(isPaid)
}

function hasDeposits(tabId: number): boolean {
  return listActiveDeposits(tabId).length > 0
}

/** Any name will do, also one that no table has. */
function placeName(tableNo: unknown): string {
  const name = trimmedText(tableNo)
  if (!name) throw new Error(t('restoran.err_table_name_empty'))
  return findTableNamed(name)?.name ?? name
}

function assertTableFree(tableName: string, ownTabId?: number): void {
  const tab = findOpenTabAt(tableName)
  if (tab && tab.id !== ownTabId) throw new Error(t('restoran.err_table_occupied'))
}

function checkedGuestCount(count: number | '' | null): number | null {
  if (count === null || count === '') return null
  if (!Number.isInteger(count) || count < MIN_GUEST_COUNT || count > MAX_GUEST_COUNT) {
    throw new Error(t('restoran.err_guest_count_invalid', { min: MIN_GUEST_COUNT, max: MAX_GUEST_COUNT }))
  }
  return count
}
