const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** For text between tags and inside attributes in double quotes. */
export function escapeHtml(text: unknown): string {
  return String(text ?? '').replace(/[&<>"]/g, character => ENTITIES[character]!)
}
