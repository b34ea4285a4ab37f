import { networkInterfaces } from 'node:os'
import type { LanAddress } from '../../../../shared/api/lan'
import { ROLES, type RoleName } from '../../../../shared/api/lan/protocol'

const MAPPED_IPV4_PREFIX = '::ffff:'
/** A shop's router most likely hands out the first kind; the others often belong to a VPN or a virtual machine. */
const LIKELIEST_FIRST = ['192.168.', '10.', '']

type Interfaces = NodeJS.Dict<{ address: string; family: string | number; internal: boolean }[]>

export function normalizeAddress(address = ''): string {
  return address.startsWith(MAPPED_IPV4_PREFIX) ? address.slice(MAPPED_IPV4_PREFIX.length) : address
}

/** This computer or a private IPv4 network. */
export function isPrivateAddress(clientAddress?: string): boolean {
  const address = normalizeAddress(clientAddress)
  if (address === '::1') return true
  if (!/^\d{1,3}(\.\d{1,3}){3}$/.test(address)) return false
  const groups = address.split('.').map(Number)
  if (groups.some(group => group > 255)) return false
  const [first, second] = groups as [number, number]
  return (
    first === 10 ||
    first === 127 ||
    (first === 172 && second >= 16 && second <= 31) ||
    (first === 192 && second === 168)
  )
}

/** Where a device on the shop's network finds the role's page. */
export function listLanAddresses(
  port: number,
  { role = 'kitchen', interfaces = networkInterfaces() }: { role?: RoleName; interfaces?: Interfaces } = {},
): LanAddress[] {
  const rank = ({ ip }: LanAddress) => LIKELIEST_FIRST.findIndex(start => ip.startsWith(start))
  return Object.entries(interfaces)
    .flatMap(([name, entries = []]) =>
      entries
        .filter(entry => ['IPv4', 4].includes(entry.family) && !entry.internal && isPrivateAddress(entry.address))
        .map(({ address: ip }) => ({ name, ip, url: `http://${ip}:${port}${ROLES[role].page}` })),
    )
    .sort((one, other) => rank(one) - rank(other))
}
