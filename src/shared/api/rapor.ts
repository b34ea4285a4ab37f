export const rapor = {}
