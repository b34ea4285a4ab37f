import {
  type AccountsAnswer,
  type ProductAnswer,
  type ProductsAnswer,
  SHOP_ERROR_STATUS,
  type ShopErrorCode,
} from '../../../../shared/api/lan/shop'
import { guarded } from '../guarded'
import type { FeatureRoute, FeatureRouteModule, JsonBody, RouteContext } from '../server/routes'
import { pageFiles } from '../server/staticFiles'
import { createReplayGuard } from '../waiterReplay'
import { parseId, refuse } from './checks'
import * as shop from './shopService'

const MAX_BODY_BYTES = 32 * 1024

const withReplay = createReplayGuard<ShopErrorCode>({
  invalidId: 'SHOP_REQUEST_ID_INVALID',
  mismatch: 'SHOP_REQUEST_MISMATCH',
})

export const shopRoutes: FeatureRouteModule = {
  staticFiles: pageFiles('shop'),
  errorStatus: SHOP_ERROR_STATUS,
  shopRoutes: [
    get('/api/shop/info', shop.getInfo),
    get('/api/shop/products', ({ url }): ProductsAnswer => ({ products: shop.searchProducts(searchOf(url)) })),
    get(/^\/api\/shop\/barcode\/([^/]{1,60})$/, getByBarcode),
    get('/api/shop/cari', ({ url }): AccountsAnswer => ({ accounts: shop.listCari(searchOf(url)) })),
    post('/api/shop/sales', shop.createSale, shop.assertStillSold),
    post(/^\/api\/shop\/sales\/(\d{1,12})\/cancel$/, (_body, [id]) => shop.cancelSale(id)),
    post('/api/shop/stock-in', shop.stockIn),
    post('/api/shop/products', (body): ProductAnswer => ({ product: shop.createProduct(body) })),
  ],
}

function get(path: FeatureRoute['path'], read: (context: RouteContext) => object): FeatureRoute {
  return { method: 'GET', path, handler: guarded(context => ({ status: 200, body: read(context) })) }
}

function post<Answer extends object>(
  path: FeatureRoute['path'],
  write: (body: JsonBody, ids: number[]) => Answer,
  assertStillTrue?: (answer: Answer) => void,
): FeatureRoute {
  const handler = guarded(async ({ url, params, readJson }) => {
    const ids = params.map(parseId)
    const body = await readJson()
    const reply = withReplay(url.pathname, body, () => ({ status: 200, body: write(body, ids) }))
    assertStillTrue?.(reply.body as Answer)
    return reply
  })
  return { method: 'POST', path, maxBodyBytes: MAX_BODY_BYTES, handler }
}

function getByBarcode({ params }: RouteContext): ProductAnswer {
  return { product: shop.findByBarcode(decoded(params[0]!)) ?? refuse('SHOP_PRODUCT_NOT_FOUND') }
}

function decoded(code: string): string {
  try {
    return decodeURIComponent(code)
  } catch {
    refuse('SHOP_BAD_REQUEST')
  }
}

function searchOf(url: URL): string | null {
  return url.searchParams.get('search')
}
