import { desktop } from '../../../desktop'
import { t } from '../../i18n'
import { log } from '../../utils/logService'
import { isAllowedListingUrl } from './listingUrl'
import { isAllowedMapsUrl } from './mapsUrl'

/** A stored link is checked again here: it may come from an older file or somebody else's backup. */

export function openListingUrl(url: string): void {
  if (!isAllowedListingUrl(url)) throw new Error(t('errTravel.realEstate_listing_url_invalid'))
  openInBrowser(url)
}

export function openMapsUrl(url: string): void {
  if (!isAllowedMapsUrl(url)) throw new Error(t('errTravel.realEstateIpc_invalid_maps_url'))
  openInBrowser(url)
}

/** The browser's start may take longer than a request should. */
function openInBrowser(url: string): void {
  desktop.openExternal(url).catch(problem => log.error('[Emlak] A link could not be opened:', problem))
}
