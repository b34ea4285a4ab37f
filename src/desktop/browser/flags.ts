import fs from 'node:fs'
import path from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import type { WindowSize } from '../types'

const SWITCHED_OFF_FEATURES = [
  'Translate',
  'MediaRouter',
  'DialMediaRouteProvider',
  'OptimizationHints',
  'AutofillServerCommunication',
  'CertificateTransparencyComponentUpdater',
  'GlobalMediaControls',
  'LensOverlay',
  'Glic',
  'PrivacySandboxSettings4',
  'HttpsUpgrades',
  'DestroyProfileOnBrowserClose',
  // Edge would sign the profile in with the account of Windows.
  'msForceBrowserSignIn',
  // The frame around the page of a development server would need a permission to show it.
  'LocalNetworkAccessChecks',
]

/** Switches off everything of the browser that is not the program: its updates, pop-ups, sync and network use. */
const QUIET_FLAGS = [
  // Hides the bar that calls the rules for host names an unsupported switch. The sandbox is not touched by it.
  '--test-type',
  // On Windows the browser would start itself anew in a compatibility mode or as an administrator, without the pipes.
  '--edge-skip-compat-layer-relaunch',
  '--do-not-de-elevate',
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-default-apps',
  '--disable-extensions',
  '--disable-component-extensions-with-background-pages',
  '--disable-sync',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-domain-reliability',
  '--disable-client-side-phishing-detection',
  '--no-pings',
  '--disable-breakpad',
  '--metrics-recording-only',
  '--disable-search-engine-choice-screen',
  '--hide-crash-restore-bubble',
  '--disable-session-crashed-bubble',
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
  '--disable-background-timer-throttling',
  '--disk-cache-size=1',
  '--media-cache-size=1',
  '--disable-gpu-shader-disk-cache',
  // Calls between browsers would pass by the rules for host names. Older browsers know this switch by its first name.
  '--force-webrtc-ip-handling-policy=disable_non_proxied_udp',
  '--webrtc-ip-handling-policy=disable_non_proxied_udp',
  '--proxy-server=direct://',
  `--disable-features=${SWITCHED_OFF_FEATURES.join()}`,
  // Date fields follow the page's language instead of the browser's.
  '--enable-features=LangAttributeAwareFormControlUI',
]

const BLOCK = 2
/** So the browser calls a window whose first address is `data:text/html;?…`. */
const WINDOW_NAME = '_text/html;'
/** Of a new window, from the corner of the screen. */
const MARGIN = 10
const PREFERENCES = {
  credentials_enable_service: false,
  profile: {
    password_manager_enabled: false,
    exit_type: 'Normal',
    default_content_setting_values: {
      notifications: BLOCK,
      geolocation: BLOCK,
      media_stream_mic: BLOCK,
      media_stream_camera: BLOCK,
      popups: BLOCK,
      clipboard: BLOCK,
      automatic_downloads: BLOCK,
    },
  },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
  safebrowsing: { enabled: false },
  search: { suggest_enabled: false },
  alternate_error_pages: { enabled: false },
  signin: { allowed: false, allowed_on_next_startup: false },
  browser: {
    enable_spellchecking: false,
    // The window opens where it was last, and is fitted into the screen only if that was another one. So the browser is
    // told of one that doesn't exist: the window's foot must never lie under the taskbar.
    app_window_placement: {
      [WINDOW_NAME]: { work_area_left: 0, work_area_top: 0, work_area_right: 1, work_area_bottom: 1 },
    },
  },
  net: { network_prediction_options: BLOCK },
}

/** With a development server, its loopback address is the one that can be reached; otherwise none is. */
export function quietFlags(developmentOrigin?: string | null): string[] {
  const reachable = developmentOrigin ? `, EXCLUDE ${new URL(developmentOrigin).hostname}` : ''
  return [...QUIET_FLAGS, `--host-resolver-rules=MAP * ~NOTFOUND${reachable}`]
}

/**
 * Settings that have no switch. They are looked at before every start, because a browser that finds its file damaged
 * goes back to saving passwords. What else it has noted, like the window's place, stays.
 */
export function writePreferences(profileFolder: string, { width, height }: WindowSize): void {
  const file = path.join(profileFolder, 'Default', 'Preferences')
  const stored = readJson(file)
  const place = { left: MARGIN, top: MARGIN, right: MARGIN + width, bottom: MARGIN + height, maximized: false }
  const atFirst = { browser: { app_window_placement: { [WINDOW_NAME]: place } } }
  const wanted = overlay(overlay(atFirst, stored), PREFERENCES)
  if (isDeepStrictEqual(stored, wanted)) return
  fs.mkdirSync(path.dirname(file), { recursive: true })
  fs.writeFileSync(file, JSON.stringify(wanted))
}

function readJson(file: string): unknown {
  try {
    return JSON.parse(fs.readFileSync(file, 'utf8'))
  } catch {
    return {}
  }
}

function overlay(stored: unknown, wanted: unknown): unknown {
  if (!isRecord(stored) || !isRecord(wanted)) return wanted
  const changed = Object.entries(wanted).map(([name, value]) => [name, overlay(stored[name], value)])
  return { ...stored, ...Object.fromEntries(changed) }
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
