import type { ParticipantView } from '../../../shared/api/turizm'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { StatusBadge } from '../../kit/StatusBadge'
import { columnsOf, over } from '../columns'

const PARTICIPANT_STATE_TONES = { unpaid: 'danger', partial: 'warning', paid: 'success' } as const

const { text, money } = columnsOf<ParticipantView>()

export const PARTICIPANT_COLUMNS: Column<ParticipantView>[] = [
  over(text('full_name', 'turizm.katilimci_col_name', 'grow'), text('phone', 'common.phone')),
  over(
    text('national_id', 'turizm.katilimci_col_national_id', 'grow'),
    text('cari_name', 'turizm.katilimci_col_cari', 'grow'),
  ),
  money('price_kurus', 'turizm.katilimci_col_price'),
  money('paid_kurus', 'turizm.katilimci_col_paid'),
  money('remaining_kurus', 'turizm.katilimci_col_remaining', 'amount'),
  {
    key: 'status',
    header: 'common.status',
    cell: person => {
      const state = participantPaymentState(person)
      return <StatusBadge tone={PARTICIPANT_STATE_TONES[state]}>{t(`turizm.katilimci_status_${state}`)}</StatusBadge>
    },
    isOverActions: true,
  },
]

/** Whoever has no price has nothing left to pay. */
function participantPaymentState({ paid_kurus, remaining_kurus }: ParticipantView) {
  if (remaining_kurus <= 0) return 'paid'
  return paid_kurus > 0 ? 'partial' : 'unpaid'
}
