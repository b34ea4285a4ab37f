import fs from 'node:fs'
import path from 'node:path'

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
  // The frame around the page of a development server would need a permission to show it.
  'LocalNetworkAccessChecks',
]

/** Switches off everything of the browser that is not the program: its updates, pop-ups, sync and network use. */
const QUIET_FLAGS = [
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
  browser: { enable_spellchecking: false },
  net: { network_prediction_options: BLOCK },
}

/** With a development server, its loopback address is the one that can be reached; otherwise none is. */
export function quietFlags(developmentOrigin?: string | null): string[] {
  const reachable = developmentOrigin ? `, EXCLUDE ${new URL(developmentOrigin).hostname}` : ''
  return [...QUIET_FLAGS, `--host-resolver-rules=MAP * ~NOTFOUND${reachable}`]
}

/** Settings that have no switch; written once, the browser keeps them. */
export function writePreferences(profileFolder: string): void {
  const file = path.join(profileFolder, 'Default', 'Preferences')
  if (fs.existsSync(file)) return
  fs.mkdirSync(path.dirname(file), { recursive: true })
  fs.writeFileSync(file, JSON.stringify(PREFERENCES))
}
