import { useState } from 'react'
import type { Commission } from '../../../shared/api/emlak'
import { api } from '../../api'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { CollectForm } from '../../kit/CollectForm'
import { Figures } from '../../kit/Figures'
import { formatCurrency } from '../../utils/money'

interface CommissionBlockProps {
  propertyId: number
  commission: Commission
  onCollected: () => void
}

export function CommissionBlock({ propertyId, commission, onCollected }: CommissionBlockProps) {
  const t = useT()
  const [isCollecting, setIsCollecting] = useState(false)
  const { totalKurus, paidKurus, remainingKurus, cariName } = commission
  return (
    <Block
      title={t('emlak.section_commission')}
      aside={
        remainingKurus > 0 && (
          <button type="button" className="btn primary small" onClick={() => setIsCollecting(true)}>
            {t('emlak.btn_commission_collect')}
          </button>
        )
      }
    >
      <Figures
        small
        bare
        figures={[
          { label: t('emlak.commission_total'), value: formatCurrency(totalKurus) },
          { label: t('emlak.commission_paid'), value: formatCurrency(paidKurus), tone: 'in' },
          { label: t('emlak.commission_remaining'), value: formatCurrency(remainingKurus), isTotal: true },
        ]}
      />
      {cariName && (
        <p>
          <span className="muted">{t('emlak.field_commission_cari')}:</span> {cariName}
        </p>
      )}
      {isCollecting && (
        <CollectForm
          dialogTitle={t('emlak.btn_commission_collect')}
          remainingKurus={remainingKurus}
          asks="account"
          texts={{
            amount: 'emlak.commission_collect_amount',
            fillRemaining: 'emlak.commission_pay_all',
            exceeds: 'emlak.commission_paid_exceeds',
            failure: 'emlak.commission_collect_error',
          }}
          collect={collection => api.emlak.properties.recordCommissionPayment(propertyId, collection)}
          onCollected={() => {
            setIsCollecting(false)
            onCollected()
          }}
          onCancel={() => setIsCollecting(false)}
        />
      )}
    </Block>
  )
}
