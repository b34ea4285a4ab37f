/*
 * Connects the requests of the app's general area (information, lock, password, VAT, currency,
 * company, setup) to the services that answer them, and the page's log messages to the log. Most
 * entries are the service functions themselves, so what a service accepts and returns is what the
 * page deals with. Only the log path and the logo need code of their own here.
 */
import { desktop } from '../../desktop'
import { api, logger } from '../../shared/api'
import type { LogoChoice } from '../../shared/api/settings'
import { getDatabasePath } from '../database/db'
import { setLanguage, t } from '../i18n'
import { setUnsavedForm } from '../security/closeGuard'
import {
  getIdleLockMinutes,
  isPasswordSet,
  lockApp,
  removeAppPassword,
  setAppPassword,
  setIdleLockMinutes,
  verifyAppPassword,
} from '../services/settings/appLockService'
import {
  copyRecentLog,
  getAppInfo,
  getDatabaseStatus,
  getSchemaVersion,
  getSetupCompleted,
  setSetupCompleted,
  showLogFile,
} from '../services/settings/appService'
import { getCompany, setCompany, setCompanyLogoFromFile } from '../services/settings/companySettings'
import { getCurrency, setCurrency } from '../services/settings/currencySettings'
import { getDefaultVatRate, getVatEnabled, setDefaultVatRate, setVatEnabled } from '../services/settings/vatSettings'
import { log, logFilePath } from '../utils/logService'
import { handleArea } from './ipcHelper'

export function registerAppIpc(): void {
  // The nesting of this object follows that of `api.app`. A changed signature in one of these
  // services changes the request too.
  handleArea(api.app, {
    getInfo: getAppInfo,
    getDatabaseStatus,
    getDatabasePath,
    getSchemaVersion,
    setLanguage,
    setUnsavedForm,
    // Wrapped so that the page gets an object, with the path read at the time of the request.
    getLogPath: () => ({ path: logFilePath() }),
    showLogFile,
    copyRecentLog,
    lock: lockApp,
    password: { isSet: isPasswordSet, set: setAppPassword, verify: verifyAppPassword, remove: removeAppPassword },
    vat: {
      isEnabled: getVatEnabled,
      setEnabled: setVatEnabled,
      getDefaultRate: getDefaultVatRate,
      setDefaultRate: setDefaultVatRate,
    },
    currency: { get: getCurrency, set: setCurrency },
    company: { get: getCompany, set: setCompany, chooseLogo },
    idleLock: { get: getIdleLockMinutes, set: setIdleLockMinutes },
    setup: { isCompleted: getSetupCompleted, setCompleted: setSetupCompleted },
  })
  // The prefix sets the page's messages apart from those of the main process in the shared log.
  handleArea(logger, {
    error: payload => log.error('[Renderer]', payload),
    warn: payload => log.warn('[Renderer]', payload),
  })
}

/** The file is chosen here, so the page never names one. */
async function chooseLogo(): Promise<LogoChoice> {
  // The texts are looked up when the dialog opens, so they follow a language switch made after
  // registration.
  const files = await desktop.dialogs.showOpenDialog({
    title: t('appSettings.logo_pick_title'),
    pick: 'file',
    filter: { name: t('appSettings.logo_filter'), extensions: ['png', 'jpg', 'jpeg'] },
  })
  // A closed dialog gives null and an empty choice has no first file; both count as cancelled, and
  // the stored logo is not touched.
  return files?.[0] ? setCompanyLogoFromFile(files[0]) : { success: false, canceled: true }
}
