import { el, type MessageLine } from './dom'
import { signOut } from './page'
import { t } from './texts'

export function signOutButton(message: MessageLine, onSignedOut?: () => void): HTMLElement {
  const onclick = async () => {
    if (await signOut()) onSignedOut?.()
    else message.show(t('conn_offline'))
  }
  return el('button.btn.quiet', { onclick }, t('logout'))
}
