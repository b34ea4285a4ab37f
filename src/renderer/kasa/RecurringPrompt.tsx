export function RecurringPrompt(_: { onGenerated: () => void }) {
  return null
}
