import type { ServiceKind, ServiceRecordView } from '../../../shared/api/turizm'
import { useT } from '../../i18n'
import { Form } from '../../kit/Form'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { useForm } from '../../kit/useForm'
import { useRecord } from '../../kit/useRecord'
import type { LinkValues, ServiceProps } from './description'

interface ServiceFormProps<Kind extends ServiceKind, Values> extends ServiceProps<Kind, Values> {
  /** Absent for a new record. */
  id?: number
  onClose: () => void
}

export function ServiceForm<Kind extends ServiceKind, Values>(props: ServiceFormProps<Kind, Values>) {
  const { requests, prefix } = props.service
  const { data, error, isLoading } = useRecord(requests.get, props.id, `turizm.${prefix}_detail_load_error`)
  return isLoading ? <Loading /> : <ServiceEditor {...props} stored={data} loadError={error} />
}

function ServiceEditor<Kind extends ServiceKind, Values>(
  props: ServiceFormProps<Kind, Values> & { stored?: ServiceRecordView<Kind>; loadError: string },
) {
  const { service, id, stored, loadError, onClose } = props
  const { prefix, requests, Fields } = service
  const t = useT()
  const form = useForm<Values & LinkValues, unknown>({
    initial: {
      ...service.valuesOf(stored),
      cari_account_id: String(stored?.cari_account_id ?? ''),
      tour_id: String(stored?.tour_id ?? ''),
      notes: stored?.notes ?? '',
    },
    check: values => service.check(values, stored),
    save: values => {
      const payload = {
        ...service.toPayload(values),
        cari_account_id: Number(values.cari_account_id) || null,
        tour_id: Number(values.tour_id) || null,
        notes: values.notes.trim() || null,
      }
      return id ? requests.update(id, payload) : requests.create(payload)
    },
    onSaved: onClose,
  })
  return (
    <Form
      form={form}
      title={t(`turizm.${prefix}_form_${id ? 'edit' : 'new'}`)}
      loadError={loadError}
      onCancel={onClose}
    >
      <MessageLine warning={stored?.participant_count ? t('turizm.katilimci_owner_notice') : ''} />
      <Fields form={form} stored={stored} />
    </Form>
  )
}
