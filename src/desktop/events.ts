import { EventEmitter } from 'node:events'
import type { DesktopEvents } from './types'

/** What the layer tells the program. */
export const events = new EventEmitter<DesktopEvents>()
