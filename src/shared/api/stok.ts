export const stok = {}
