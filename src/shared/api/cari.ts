export const cari = {}
