import { menu } from './menu'
import { tables } from './tables'
import { discounts, payments } from './tabMoney'
import { lines, quickNotes, tabs } from './tabs'

export type * from './menu'
export type * from './tables'
export type * from './tabMoney'
export type * from './tabRecords'
export type * from './tabs'

export const restoran = { tables, menu, tabs, lines, quickNotes, discounts, payments }
