import type { LanAddress } from '../../shared/api/lan'
import { type TextKey, useT } from '../i18n'

interface AddressListProps {
  title: TextKey
  addresses: LanAddress[] | undefined
  emptyText: TextKey
  hints: TextKey[]
}

/** What is typed into a device's browser. */
export function AddressList({ title, addresses, emptyText, hints }: AddressListProps) {
  const t = useT()
  return (
    <div className="lan-part">
      <h3>{t(title)}</h3>
      {addresses?.length === 0 && <p className="msg warning">{t(emptyText)}</p>}
      {addresses?.map(({ name, url }) => (
        <p key={`${name} ${url}`} className="lan-address">
          {url}
        </p>
      ))}
      {hints.map(hint => (
        <p key={hint} className="hint">
          {t(hint)}
        </p>
      ))}
    </div>
  )
}
