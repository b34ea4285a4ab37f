import type { Api, Logger } from '../shared/api'

declare global {
  interface Window {
    /** The only road to the core: one function for each request. */
    api: Api
    logger: Logger
  }
}

export const { api, logger } = window
