import { t } from '../i18n'
import { userErrorMessage } from '../utils/userErrorMessage'

/** The refusals after which a product can still be deactivated. */
const PRODUCT_DELETE_BLOCK_KEYS = [
  'errCore.stok_product_has_history',
  'errCore.stok_product_in_open_tab',
  'errCore.stok_product_in_menu',
] as const

/** The core's reason, if the product wasn't deleted because other records need it. Both speak the same language. */
export function deleteBlockerOf(failure: unknown): string | undefined {
  const message = userErrorMessage(failure, '')
  return PRODUCT_DELETE_BLOCK_KEYS.some(key => message.includes(t(key))) ? message : undefined
}
