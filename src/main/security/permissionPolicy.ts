/** The page needs none of the browser's permissions. */
const ALLOWED_PERMISSIONS: ReadonlySet<string> = new Set()

export function isPermissionAllowed(permission: string): boolean {
  return ALLOWED_PERMISSIONS.has(permission)
}
