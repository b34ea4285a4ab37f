import type { AppWindow, Dialogs } from '../../desktop/types'
import { areBooksReplaced, whenReleased } from '../database/heldRequests'
import type { t as translate } from '../i18n'
import { log } from '../utils/logService'

let unsavedForm = false

export function setUnsavedForm(value: unknown): void {
  unsavedForm = value === true
}

export function hasUnsavedForm(): boolean {
  return unsavedForm
}

interface CloseGuardOptions {
  window: AppWindow
  dialog: Dialogs
  t: typeof translate
  /** Automated runs close without a question. */
  isAutomation?: boolean
}

/**
 * Asks once before a window with unsaved changes closes; staying is the default. One that is closed during a restore or
 * a reset closes after it, or nobody would learn that it was not done.
 */
export function attachCloseGuard({ window, dialog, t, isAutomation = false }: CloseGuardOptions): void {
  let mayClose = isAutomation
  let isAsking = false
  let isWaiting = false
  let isUnresponsive = false

  window.on('unresponsive', () => {
    isUnresponsive = true
  })
  window.on('responsive', () => {
    isUnresponsive = false
  })
  window.on('sessionEnd', () => {
    mayClose = true
  })
  window.on('closed', () => {
    unsavedForm = false
  })
  window.on('close', event => {
    if (mayClose || window.isDestroyed()) return
    if (areBooksReplaced()) {
      event.preventDefault()
      if (!isWaiting) void closeAfterReplacement()
    } else if (hasUnsavedForm() && !isUnresponsive && !window.isCrashed()) {
      event.preventDefault()
      if (!isAsking) void ask()
    }
  })

  async function closeAfterReplacement(): Promise<void> {
    isWaiting = true
    const [title, message] = [t('errSystem.close_replacing_title'), t('errSystem.close_replacing_msg')]
    const released = whenReleased()
    dialog.showMessageBox({ title, message, until: released }, window).catch(error => log.error('[closeGuard]', error))
    const hasGoneWell = await released
    isWaiting = false
    // After a failure the user has to read what became of the data.
    if (hasGoneWell && !window.isDestroyed()) window.close()
  }

  async function ask(): Promise<void> {
    isAsking = true
    try {
      const answer = await dialog.showMessageBox(
        {
          kind: 'warning',
          title: t('errSystem.close_unsaved_title'),
          message: t('errSystem.close_unsaved_msg'),
          detail: t('errSystem.close_unsaved_detail'),
          buttons: [t('errSystem.close_unsaved_leave'), t('errSystem.close_unsaved_stay')],
          defaultId: 1,
          cancelId: 1,
        },
        window,
      )
      if (answer !== 0) return
      mayClose = true
      unsavedForm = false
      if (!window.isDestroyed()) window.close()
    } catch (error) {
      log.error('[closeGuard]', error)
    } finally {
      isAsking = false
    }
  }
}
