import { MAX_PIN_LENGTH, ROLES, type RoleName, type WebTextKey } from '../../shared/api/lan/protocol'
import { el, messageLine, showScreen } from './dom'
import { type Answer, request } from './request'
import { readStored, store } from './storage'
import { ignoreStrayTaps } from './taps'
import { currentLanguage, loadStrings, offeredLanguages, t } from './texts'

/**
 * What all pages do alike: starting up, signing in and out, changing the language. They use no library, get their texts
 * from the server, and share with the core only the wire's types (`shared/api/lan`) and a few sums.
 */

interface DevicePage<Probe> {
  role: RoleName
  title: WebTextKey
  loginTitle: WebTextKey
  /** Where the device keeps its language. */
  languageKey: string
  /** A GET that succeeds only with a session. */
  probePath: string
  /** Signed in: with the probe's answer when the session was already there, with null after the PIN. */
  start(probed: Probe | null): void
  /** Draws the signed-in screen again, in a new language. */
  render(): void
  /** No longer signed in: ends timers and drops what must not outlive the session. */
  stop(): void
}

let page: DevicePage<unknown>
let isSignedIn = false

export async function boot<Probe>(description: DevicePage<Probe>): Promise<void> {
  page = description
  ignoreStrayTaps()
  if (!(await speak(readStored(page.languageKey)))) return showNotice('conn_offline')
  showNotice('loading')
  const probe = await request<Probe>(page.probePath)
  if (!probe) showNotice('conn_offline')
  else if (probe.isOk) enter(probe.data)
  else renderLogin()
}

/** For every 401. Of several that arrive together only the first counts, so that a half-typed PIN stays. */
export function sessionLost(): void {
  if (isSignedIn) leave(t('session_expired'))
}

/** False without an answer: the session may still be there, so the page says "Offline" and goes on. */
export async function signOut(): Promise<boolean> {
  const answer = await request(`${ROLES[page.role].api}/logout`, {})
  if (answer) leave()
  return answer !== null
}

export function languageSelect(): HTMLSelectElement {
  const options = offeredLanguages().map(({ code, name }) => el('option', { value: code }, name))
  const select = el('select', { id: 'language', 'aria-label': t('language'), value: currentLanguage() }, ...options)
  select.onchange = async () => {
    store(page.languageKey, select.value)
    if (!(await speak(select.value))) {
      select.value = currentLanguage()
      return
    }
    if (isSignedIn) page.render()
    else renderLogin()
    document.getElementById('language')?.focus()
  }
  return select
}

async function speak(language: string | null): Promise<boolean> {
  const isLoaded = await loadStrings(language)
  if (isLoaded) document.title = t(page.title)
  return isLoaded
}

function showNotice(text: WebTextKey): void {
  showScreen(el('main.entrance', {}, el('p.loading', {}, t(text))))
}

function enter(probed: unknown): void {
  isSignedIn = true
  page.start(probed)
}

function leave(message?: string): void {
  if (isSignedIn) page.stop()
  isSignedIn = false
  renderLogin(message)
}

function renderLogin(message = ''): void {
  const pin = el('input', {
    id: 'pin',
    type: 'password',
    inputMode: 'numeric',
    autocomplete: 'off',
    maxLength: MAX_PIN_LENGTH,
  })
  const line = messageLine()
  const button = el('button.btn.primary', { type: 'submit' }, t('login_button'))
  const field = el('div.field', {}, el('label', { htmlFor: 'pin' }, t('login_pin_label')), pin)
  const form = el('form.sign-in', {}, el('h1', {}, t(page.loginTitle)), field, line.node, button, languageSelect())
  form.onsubmit = async event => {
    event.preventDefault()
    button.disabled = true
    const answer = await request(`${ROLES[page.role].api}/login`, { pin: pin.value })
    if (isSignedIn) return
    if (answer?.isOk) return enter(null)
    button.disabled = false
    if (answer) pin.value = ''
    line.show(loginFailure(answer))
    pin.focus()
  }
  line.show(message)
  showScreen(el('main.entrance', {}, form))
  pin.focus()
}

function loginFailure(answer: (Answer<unknown> & { isOk: false }) | null): string {
  if (answer?.status === 401) return t('login_wrong_pin', { left: answer.data.attempts_left })
  if (answer?.status === 429) return t('login_locked', { seconds: answer.data.retry_after })
  return t('err_generic')
}
