import { useState } from 'react'
import type { TableRow } from '../../../shared/api/restoran'
import { MAX_TABLES } from '../../../shared/api/restoran/tables'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { usePolledRequest } from '../../kit/usePolledRequest'
import { useRequest } from '../../kit/useRequest'
import { moveBetweenTiles } from '../moveBetweenTiles'
import { useIsShown } from '../useIsShown'
import { loadTables } from './loadTables'
import { BusyTableTile, FreeTile, RenameTile } from './tiles'

const POLL_MS = 3_000

interface TableGridProps {
  /** The table from which the keyboard goes on. */
  focusedTable?: string
  onSelect: (tabId: number) => void
}

export function TableGrid({ focusedTable: startTable, onSelect }: TableGridProps) {
  const t = useT()
  const action = useAction()
  const { isBusy } = action
  const isShown = useIsShown()
  const tables = useRequest(loadTables, [], 'restoran.load_error')
  const tabs = usePolledRequest(api.restoran.tabs.list, [], 'restoran.load_error', { everyMs: POLL_MS, isBusy })
  const [renamedId, setRenamedId] = useState<number | null>(null)
  const [focusedTable, setFocusedTable] = useState(startTable)
  const { confirm, dialog } = useConfirm()

  const rows = tables.data ?? []
  const openTabs = tabs.data ?? []
  const tabAt = new Map(openTabs.map(tab => [tab.table_no.trim(), tab]))
  const customTabs = openTabs.filter(tab => !rows.some(table => table.name === tab.table_no.trim()))
  const loadError = tables.error || tabs.error
  // Drawn before the tabs are known, every table would look free for a moment.
  const isLoaded = tables.data !== undefined && (tabs.data !== undefined || tabs.error !== '')

  const changeTables = (request: () => Promise<unknown>) =>
    action.run(async () => {
      await request()
      tabs.reload()
      // Awaited, so that the next "Add Table" knows the name that this one took.
      await loadTables().then(tables.setData, tables.reload)
    }, 'restoran.action_error')

  const openTab = (table: TableRow) =>
    action.run(async () => {
      const { id } = await api.restoran.tabs.open({ table_no: table.name })
      if (isShown.current) onSelect(id)
      // The cashier has gone on to another table, and this one is free again.
      else await api.restoran.tabs.discardEmpty(id)
    }, 'restoran.action_error')

  const startRenaming = (table: TableRow) => {
    action.clear()
    setRenamedId(table.id)
  }
  const stopRenaming = (name: string | undefined) => {
    action.clear()
    setFocusedTable(name)
    setRenamedId(null)
  }
  const rename = async (table: TableRow, name: string) => {
    if (!name || name === table.name) stopRenaming(table.name)
    else if (await changeTables(() => api.restoran.tables.rename(table.id, name))) stopRenaming(name)
  }
  const remove = (table: TableRow) =>
    confirm({
      title: t('restoran.table_delete_title'),
      message: t('restoran.table_delete_msg', { name: table.name }),
      confirmText: t('common.delete'),
      onConfirm: async () => {
        const neighbour = rows[rows.indexOf(table) - 1] ?? rows[1]
        if (await changeTables(() => api.restoran.tables.delete(table.id))) stopRenaming(neighbour?.name)
      },
    })

  const tileOf = (table: TableRow) => {
    const tab = tabAt.get(table.name)
    const hasFocus = table.name === focusedTable
    if (tab) return <BusyTableTile key={table.id} tab={tab} hasFocus={hasFocus} onSelect={onSelect} />
    if (table.id === renamedId) {
      return (
        <RenameTile
          key={table.id}
          name={table.name}
          isBusy={isBusy}
          onRename={name => rename(table, name)}
          onCancel={() => stopRenaming(table.name)}
          onDelete={rows.length > 1 ? () => remove(table) : undefined}
        />
      )
    }
    return (
      <FreeTile
        key={table.id}
        name={table.name}
        isBusy={isBusy}
        hasFocus={hasFocus}
        onOpen={() => openTab(table)}
        onRename={() => startRenaming(table)}
      />
    )
  }

  const free = rows.filter(table => !tabAt.has(table.name)).length
  return (
    <>
      <div className="bar">
        <h2>{t('restoran.tables_title')}</h2>
        <span className="hint">{t('restoran.tables_hint')}</span>
        <p className="legend push">
          <span>
            <i className="dot" />
            {t('restoran.table_free')}
          </span>
          <span>
            <i className="dot in" />
            {t('restoran.table_busy')}
          </span>
          {isLoaded && <span>{t('restoran.tables_summary', { free, busy: openTabs.length })}</span>}
        </p>
      </div>
      {!isLoaded && !loadError && <Loading />}
      {isLoaded && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the tiles inside
        <div className="tiles" onKeyDown={moveBetweenTiles}>
          {rows.map(tileOf)}
          {customTabs.map(tab => (
            <BusyTableTile
              key={tab.id}
              tab={tab}
              isCustom
              hasFocus={tab.table_no === focusedTable}
              onSelect={onSelect}
            />
          ))}
          {rows.length < MAX_TABLES && (
            <button
              type="button"
              className="tile add"
              disabled={isBusy}
              onClick={() => changeTables(() => api.restoran.tables.create(firstFreeNumber(rows)))}
            >
              <b aria-hidden="true">+</b>
              {t('restoran.add_table')}
            </button>
          )}
        </div>
      )}
      <MessageLine error={action.error || loadError} />
      {dialog}
    </>
  )
}

function firstFreeNumber(tables: readonly TableRow[]): string {
  let number = 1
  while (tables.some(table => table.name === String(number))) number++
  return String(number)
}
