export function Cek() {
  return null
}
