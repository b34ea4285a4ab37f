export const cek = {}
