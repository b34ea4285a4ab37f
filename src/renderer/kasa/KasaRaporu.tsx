export function KasaRaporu() {
  return null
}
