export const kasa = {}
