import '@fontsource-variable/ibm-plex-sans/wdth.css'
import './styles/tokens.css'
import './styles/kit.css'
import './styles/work.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { selectEnteredNumbers, shortenPastedNumbers } from '../shared/numberFields'
import { catchStrayScans } from '../shared/strayScans'
import { App } from './frame/App'
import { ErrorBoundary } from './frame/ErrorBoundary'
import {
  ignoreAccidentalPresses,
  keepClicksOnTheirButton,
  loadCurrencyWithRetry,
  logUnhandledRejections,
  shareLanguageWithCore,
} from './startUp'
import { applyStoredTheme } from './theme'
import { syncUnsavedFormFlag } from './windowEvents'

logUnhandledRejections()
ignoreAccidentalPresses()
keepClicksOnTheirButton()
catchStrayScans()
selectEnteredNumbers()
shortenPastedNumbers()
applyStoredTheme()
shareLanguageWithCore()
syncUnsavedFormFlag()
loadCurrencyWithRetry()

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ErrorBoundary>
      <App />
    </ErrorBoundary>
  </StrictMode>,
)
