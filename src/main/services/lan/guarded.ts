import { BadRequest } from './server/http'
import type { FeatureRoute, RouteContext } from './server/routes'
import type { Reply } from './waiterReplay'

/** A route's handler: it sends the reply of `work`, or the code of its refusal. */
export function guarded(
  work: (context: RouteContext) => Reply | Promise<Reply>,
  translateError = (error: unknown) => error,
): FeatureRoute['handler'] {
  return async context => {
    try {
      const { status, body } = await work(context)
      context.sendJson(status, body)
    } catch (error) {
      if (error instanceof BadRequest) throw error
      context.handleError(translateError(error))
    }
  }
}
