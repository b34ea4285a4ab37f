import { t, translationsFor } from '../../i18n'

/** The deli till's sales pass through no tab. They are known by their description alone. */

export function deliSaleNote(): string {
  return t('restoran.shop_sale_note')
}

/**
 * The condition on a row of `sales sale`, cancelled or not. It holds for the note of every language. `idx_sales_deli`
 * repeats it word for word, and serves only while it does.
 */
export function isDeliSaleSql(): string {
  const notes = translationsFor('restoran.shop_sale_note').map(note => `'${note.replaceAll("'", "''")}'`)
  return `sale.description IN (${notes.join(', ')})`
}
