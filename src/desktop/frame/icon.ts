const LEDGER_WITH_INDEX_TAB = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32">
  <path fill="#4fb58e" d="M22 7h7a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2h-7z"/>
  <rect x="2" y="1" width="25" height="30" rx="3" fill="#147055"/>
  <path fill="#0c4f3b" d="M5 1h2v30H5a3 3 0 0 1-3-3V4a3 3 0 0 1 3-3z"/>
  <path fill="#fff" d="M11 7h12v9H11z"/>
  <path stroke="#147055" stroke-width="1.5" d="M13 10.25h8M13 13h8"/>
</svg>`

/** The icon of every window. The system takes it from the outer frame, so the page inside needs none. */
export const PROGRAM_ICON = `data:image/svg+xml,${encodeURIComponent(LEDGER_WITH_INDEX_TAB)}`
