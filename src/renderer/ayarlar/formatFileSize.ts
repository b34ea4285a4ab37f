/** "512.0 KB", "3.00 MB" */
export function formatFileSize(bytes: number | null): string {
  if (!bytes) return '-'
  const kilobytes = bytes / 1024
  return kilobytes < 1024 ? `${kilobytes.toFixed(1)} KB` : `${(kilobytes / 1024).toFixed(2)} MB`
}
