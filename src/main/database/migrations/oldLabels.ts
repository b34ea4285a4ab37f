/** Old releases stored the Turkish labels that they showed. The texts are matched exactly. */
export const PAYMENT_TYPE_SLUGS = {
  Nakit: 'cash',
  'Kredi Kartı': 'card',
  'Havale / EFT': 'transfer',
  Çek: 'cek',
  Diğer: 'other',
}

export const TRADE_PAYMENT_TYPE_SLUGS = { ...PAYMENT_TYPE_SLUGS, Cari: 'cari' }

export const CASH_CATEGORY_SLUGS = {
  Satış: 'sale',
  Tahsilat: 'collection',
  Kira: 'rent',
  'Ürün Alımı': 'purchase',
  Masraf: 'expense',
  Diğer: 'other',
  'Havayolu Geliri': 'airline_revenue',
  'Otel Rezervasyonu': 'hotel',
  'Araç Kiralama': 'vehicle_rental',
  'Vize İşlemi': 'visa',
  'Seyahat Sigortası': 'insurance',
  'Tur Geliri': 'tour',
  Komisyon: 'commission',
}

export const PROVIDER_SLUGS = { Diğer: 'other' }

/** The SQL expression that turns the labels of a column into slugs; `otherwise` stands for any other text. */
export function slugOf(column: string, slugs: Record<string, string>, otherwise = column): string {
  const cases = Object.entries(slugs).map(([label, slug]) => `WHEN ${quoted(label)} THEN ${quoted(slug)}`)
  return `CASE ${column} ${cases.join(' ')} ELSE ${otherwise} END`
}

export function quotedList(texts: string[]): string {
  return `(${texts.map(quoted).join(', ')})`
}

function quoted(text: string): string {
  return `'${text.replaceAll("'", "''")}'`
}
