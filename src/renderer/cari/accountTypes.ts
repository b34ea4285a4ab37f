import type { AccountType } from '../../shared/api/cari'
import { optionList } from '../utils/labels'

export const ACCOUNT_TYPE_OPTIONS = optionList<AccountType>([
  ['customer', 'account_type.customer'],
  ['supplier', 'account_type.supplier'],
  ['both', 'account_type.both'],
  ['agency', 'account_type.agency'],
])
