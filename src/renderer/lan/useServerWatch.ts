import type { KitchenServerStatus, LanAddress } from '../../shared/api/lan'
import type { RoleName } from '../../shared/api/lan/protocol'
import { api } from '../api'
import { usePolledRequest } from '../kit/usePolledRequest'

const REFRESH_MS = 5000

export interface ServerWatch {
  /** Both are undefined until the first answer, so that a running server is never shown as stopped. */
  status: KitchenServerStatus | undefined
  addresses: LanAddress[] | undefined
  /** Shows the status that an action answered, and asks for the addresses, whose port may have changed. */
  takeStatus(status: KitchenServerStatus): void
}

/** The server's state and the role's addresses. A refresh that fails leaves the last ones standing. */
export function useServerWatch(role: RoleName): ServerWatch {
  const { data, setData, reload } = usePolledRequest(readServer, [role], 'restoran.kitchen_screen_load_error', {
    everyMs: REFRESH_MS,
  })
  return {
    status: data?.status,
    addresses: data?.addresses,
    takeStatus(status) {
      if (data) setData({ ...data, status })
      reload()
    },
  }
}

async function readServer(role: RoleName) {
  const [status, addresses] = await Promise.all([api.lan.status(), api.lan[role].listAddresses()])
  return { status, addresses }
}
