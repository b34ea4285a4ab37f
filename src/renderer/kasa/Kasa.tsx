export function Kasa() {
  return null
}
