import { maliyet } from './maliyet'
import { menu } from './menu'
import { printing } from './printing'
import { dayEnd, reports } from './reports'
import { tables } from './tables'
import { discounts, payments } from './tabMoney'
import { lines, quickNotes, tabs } from './tabs'
import { workbooks } from './workbooks'

export type * from './maliyet'
export type * from './menu'
export type * from './printing'
export type * from './reports'
export type * from './tables'
export type * from './tabMoney'
export type * from './tabRecords'
export type * from './tabs'
export type * from './workbooks'

export const restoran = {
  tables,
  menu,
  tabs,
  lines,
  quickNotes,
  discounts,
  payments,
  printing,
  reports,
  dayEnd,
  maliyet,
  workbooks,
}
