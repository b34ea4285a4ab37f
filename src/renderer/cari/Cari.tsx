export function Cari() {
  return null
}
