import { imports } from './imports'
import { photos } from './photos'
import { properties } from './properties'
import { rents } from './rents'
import { requests } from './requests'

export type * from './imports'
export type * from './photos'
export * from './properties'
export type * from './rents'
export * from './requests'

export const emlak = { properties, rents, requests, photos, imports }
