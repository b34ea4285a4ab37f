/*
 * Binds the waiter's paths to the functions that read and change tabs. `get` and `post` build the
 * routes: both let `guarded` turn errors into waiter codes, and `post` adds the size limit, the
 * replay guard and the notice to the kitchen.
 */
import { ROLES } from '../../../../shared/api/lan/protocol'
import { WAITER_ERROR_STATUS, type WaiterErrorCode } from '../../../../shared/api/lan/waiter'
import { guarded } from '../guarded'
import type { FeatureRoute, FeatureRouteModule, JsonBody } from '../server/routes'
import { pageFiles } from '../server/staticFiles'
import { createReplayGuard } from '../waiterReplay'
import {
  addItem,
  getTab,
  openTab,
  releaseTab,
  removeItem,
  requestCancel,
  sendOrder,
  setNote,
  setQuantity,
} from './orders'
import { translateError } from './refusals'
import { getMenu, getTables } from './views'

const MAX_BODY_BYTES = 16 * 1024

/**
 * These routes share one cache, so the key needs the path as well as the id. Without a `mismatch`
 * code, a known id with another body gets the first answer.
 */
const withReplay = createReplayGuard<WaiterErrorCode>({ invalidId: 'WAITER_REQUEST_ID_INVALID' })

export const waiterRoutes: FeatureRouteModule = {
  staticFiles: pageFiles('waiter'),
  errorStatus: WAITER_ERROR_STATUS,
  waiterRoutes: [
    get('/menu', getMenu),
    get('/tables', getTables),
    get('/tabs/:id', getTab),
    post('/tabs', openTab, { status: 201 }),
    post('/tabs/:id/items', addItem, { status: 201 }),
    post('/tabs/:id/items/:id/quantity', setQuantity),
    post('/tabs/:id/items/:id/note', setNote, { isReplayed: false }),
    post('/tabs/:id/items/:id/remove', removeItem, { isReplayed: false }),
    post('/tabs/:id/send', sendOrder, { tellsKitchen: true }),
    post('/tabs/:id/release', releaseTab, { tellsKitchen: true }),
    post('/tabs/:id/items/:id/cancel-request', requestCancel, { tellsKitchen: true }),
  ],
}

function get(path: string, read: (ids: string[]) => object): FeatureRoute {
  const handler = guarded(({ params }) => ({ status: 200, body: read(params) }), translateError)
  return { method: 'GET', path: patternOf(path), handler }
}

function post(
  path: string,
  write: (ids: string[], body: JsonBody) => object,
  { status = 200, isReplayed = true, tellsKitchen = false } = {},
): FeatureRoute {
  const handler = guarded(async ({ url, params, readJson, notifyChange }) => {
    // Awaited before `work` begins, because `work` must run without a pause between the guard's
    // lookup and its storing.
    const body = await readJson()
    // The notice is part of `work`: a replayed answer sends none, nor does a `write` that throws.
    const work = () => {
      const answer = write(params, body)
      if (tellsKitchen) notifyChange()
      return { status, body: answer }
    }
    return isReplayed ? withReplay(url.pathname, body, work) : work()
  }, translateError)
  return { method: 'POST', path: patternOf(path), maxBodyBytes: MAX_BODY_BYTES, handler }
}

/**
 * Each `:id` captures 1 to 12 digits, few enough to stay exact as a number. `0` and `00` match too
 * and are left to the handlers.
 */
function patternOf(path: string): RegExp {
  return new RegExp(`^${ROLES.waiter.api}${path.replaceAll(':id', String.raw`(\d{1,12})`)}$`)
}
