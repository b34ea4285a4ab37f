import { readFileSync } from 'node:fs'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { ROLES, type RoleName } from '../../../../shared/api/lan/protocol'
import { sendBytes } from './http'
import type { FeatureRoute } from './routes'

/** The pages are always served as built, also by a core that runs from its sources. */
const WEB_DIR = fileURLToPath(
  new URL(import.meta.url.endsWith('.js') ? '../kitchen-web' : '../../../../../dist/kitchen-web', import.meta.url),
)

export interface StaticFileEntry {
  dir?: string
  file: string
  type: string
}

/** The three files that the build makes of a role's page. */
export function pageFiles(role: RoleName): Record<string, StaticFileEntry> {
  const { page } = ROLES[role]
  return {
    [page]: { dir: role, file: 'index.html', type: 'text/html; charset=utf-8' },
    [`${page}/page.js`]: { dir: role, file: 'page.js', type: 'text/javascript; charset=utf-8' },
    [`${page}/page.css`]: { dir: role, file: 'page.css', type: 'text/css; charset=utf-8' },
  }
}

/** One route for each entry, so that no part of a request ever becomes part of a file's name. */
export function staticRoutes(files: Record<string, StaticFileEntry>): FeatureRoute[] {
  return Object.entries(files).map(([address, { dir = '', file, type }]) => {
    let bytes: Buffer | undefined
    return {
      method: 'GET',
      path: address,
      handler({ res }) {
        bytes ??= readFileSync(path.join(WEB_DIR, dir, file))
        sendBytes(res, 200, bytes, { 'Content-Type': type })
      },
    }
  })
}
