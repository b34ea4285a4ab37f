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
        <Address key={`${name} ${url}`} url={url} />
      ))}
      {hints.map(hint => (
        <p key={hint} className="hint">
          {t(hint)}
        </p>
      ))}
    </div>
  )
}

/** One that is too long for its line breaks before its path, not within a word or a number. */
function Address({ url }: { url: string }) {
  const pathStart = url.lastIndexOf('/')
  return (
    <p className="lan-address">
      {url.slice(0, pathStart)}
      <wbr />
      {url.slice(pathStart)}
    </p>
  )
}
