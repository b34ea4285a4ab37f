import { api } from '../../shared/api'
import type { RoleName } from '../../shared/api/lan/protocol'
import {
  getKitchenServerStatus,
  listLanAddresses,
  saveKitchenSettings,
  saveShopSettings,
  saveWaiterSettings,
  switchKitchenServer,
} from '../services/lan/kitchenServer'
import { getKitchenSettings, getShopSettings, getWaiterSettings } from '../services/lan/kitchenService'
import { handleArea } from './ipcHelper'

const addressesOf = (role: RoleName) => () => listLanAddresses(getKitchenSettings().port, { role })

export function registerKitchenIpc(): void {
  handleArea(api.lan, {
    status: getKitchenServerStatus,
    start: () => switchKitchenServer({ enabled: true }),
    stop: () => switchKitchenServer({ enabled: false }),
    kitchen: {
      getSettings: getKitchenSettings,
      setSettings: saveKitchenSettings,
      listAddresses: addressesOf('kitchen'),
    },
    waiter: { getSettings: getWaiterSettings, setSettings: saveWaiterSettings, listAddresses: addressesOf('waiter') },
    shop: { getSettings: getShopSettings, setSettings: saveShopSettings, listAddresses: addressesOf('shop') },
  })
}
