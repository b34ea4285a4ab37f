import type { ComponentType } from 'react'
import type { Calls } from '../../../shared/api/contract'
import type {
  NewService,
  ParentColumn,
  ServiceKind,
  ServiceRecordView,
  ServiceRequests,
} from '../../../shared/api/turizm'
import type { TextKey } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import type { Fact } from '../../kit/Facts'
import type { FieldErrors, FormState } from '../../kit/useForm'
import type { Option } from '../../utils/labels'
import type { TextPrefix } from '../records/RecordList'

/** The form values that all four services have. */
export interface LinkValues {
  cari_account_id: string
  tour_id: string
  notes: string
}

export interface ServiceFieldsProps<Kind extends ServiceKind, Values> {
  form: FormState<Values & LinkValues>
  /** Absent for a new record. */
  stored?: ServiceRecordView<Kind>
}

/** What sets a hotel stay, a rental, a policy or a visa apart in the list, the form and the detail that they share. */
export interface ServiceDescription<Kind extends ServiceKind, Values> {
  kind: Kind
  prefix: Exclude<TextPrefix, 'tur'>
  requests: Calls<ServiceRequests<Kind>>
  linkColumn: ParentColumn
  nameOf: (record: ServiceRecordView<Kind>) => string
  /** The record's own, whatever its people pay. */
  priceOf: (record: ServiceRecordView<Kind>) => number

  columns: readonly Column<ServiceRecordView<Kind>>[]
  statusFilter?: { all: TextKey; options: readonly Option[] }

  valuesOf: (stored?: ServiceRecordView<Kind>) => Values
  Fields: ComponentType<ServiceFieldsProps<Kind, Values>>
  check: (values: Values & LinkValues, stored?: ServiceRecordView<Kind>) => FieldErrors<Values & LinkValues>
  toPayload: (values: Values) => NewService<Kind>

  /** The name when absent. */
  titleOf?: (record: ServiceRecordView<Kind>) => string
  facts: (record: ServiceRecordView<Kind>) => Fact[]
  /** Stands in the detail for a missing account. */
  noAccountText?: TextKey
  /** Who belongs on the list of people. */
  peopleHint?: TextKey
  /** Ends the notice that the people have taken the money over. */
  peopleNotice?: TextKey
  hasCommission: boolean
  collectsToChosenAccount: boolean
}

export interface ServiceProps<Kind extends ServiceKind, Values> {
  service: ServiceDescription<Kind, Values>
}
