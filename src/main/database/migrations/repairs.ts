import type { Database } from 'better-sqlite3'
import { CREATE_UNIQUE_BARCODE_INDEX } from './laterIndexes'

export function fillEmptySettingTimes(db: Database): void {
  db.exec("UPDATE app_settings SET updated_at = created_at WHERE updated_at IS NULL OR updated_at = ''")
}

/**
 * While participants set a tour's head count, the one entered by hand must be there to come back to. They never set
 * that of an agency's tour.
 */
export function fillManualHeadCounts(db: Database): void {
  db.exec(
    `UPDATE tours SET manual_sold_pax = 0
     WHERE manual_sold_pax IS NULL AND agency_cari_account_id IS NULL
       AND id IN (SELECT tour_id FROM travel_participants WHERE tour_id IS NOT NULL AND is_deleted = 0)`,
  )
}

/** The first releases did not mark them. Cancelled by hand, they would give the goods back while the document stands. */
export function markMovementsOfDocuments(db: Database): void {
  for (const [source, lines] of Object.entries({ satis: 'sale_items', alis: 'purchase_items' })) {
    db.prepare(
      `UPDATE stock_movements SET source_type = ?
       WHERE source_type IS NULL AND id IN (SELECT related_stock_movement_id FROM ${lines})`,
    ).run(source)
  }
}

/** Names of live tables must be unique before the index can say so: A, A, A become A, A (2), A (3). */
export function renameDuplicateRestaurantTables(db: Database): void {
  const tables = db.prepare('SELECT id, name FROM restaurant_tables WHERE is_deleted = 0 ORDER BY id').all() as {
    id: number
    name: string
  }[]
  const taken = new Set(tables.map(table => table.name))
  if (taken.size === tables.length) return

  const rename = db.prepare('UPDATE restaurant_tables SET name = ?, updated_at = ? WHERE id = ?')
  const positions = new Map<string, number>()
  for (const { id, name } of tables) {
    const position = (positions.get(name) ?? 0) + 1
    positions.set(name, position)
    if (position === 1) continue
    let number = position
    while (taken.has(`${name} (${number})`)) number++
    const newName = `${name} (${number})`
    taken.add(newName)
    rename.run(newName, new Date().toISOString(), id)
  }
}

/** Without the index until the user has told products with the same barcode apart. */
export function createUniqueBarcodeIndex(db: Database): void {
  const duplicate = db
    .prepare(
      `SELECT 1 FROM products WHERE barcode IS NOT NULL AND barcode != '' AND is_deleted = 0
       GROUP BY barcode HAVING count(*) > 1 LIMIT 1`,
    )
    .get()
  if (duplicate) {
    console.warn('[migrations] Yinelenen ürün barkodları var; benzersiz barkod indeksi atlandı.')
  } else {
    db.exec(CREATE_UNIQUE_BARCODE_INDEX)
  }
}
