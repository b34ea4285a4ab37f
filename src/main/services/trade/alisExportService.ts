import type { DocumentFilters } from '../../../shared/api/trade'
import { PURCHASE } from './kinds'
import { writeListWorkbook } from './listWorkbook'

export const exportAlisListToExcel = (filters: DocumentFilters = {}) => writeListWorkbook(PURCHASE, filters)
