import { type FeatureRouteModule, mergeRouteModules } from './server/routes'
import { shopRoutes } from './shop/shopRoutes'
import { waiterRoutes } from './waiter/waiterRoutes'

/** What the server offers besides the kitchen display. */
const MODULES: FeatureRouteModule[] = [waiterRoutes, shopRoutes]

export const kitchenRoutes = mergeRouteModules(MODULES)
