import type { Api, Logger } from '../shared/api'

declare global {
  interface Window {
    /** The only road to the core: one function for each request. */
    api: Api
    logger: Logger
  }
}

/** Opened outside the program's window, the page still shows its layout: every request fails as if the core were busy. */
function withoutCore<Requests extends object>(): Requests {
  const refuse = () => Promise.reject(new Error('ERR_NO_CORE'))
  return new Proxy(refuse, { get: () => withoutCore() }) as unknown as Requests
}

export const { api = withoutCore<Api>(), logger = withoutCore<Logger>() } = window as Partial<Window>
