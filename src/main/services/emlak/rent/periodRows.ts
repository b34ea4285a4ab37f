import type { Property } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { keepDebt } from '../../recordMoney/keepDebt'
import type { RentMonth } from './monthStatus'
import { dueDateOf } from './months'

/** Fixes a month's total and what the tenant's account, if there is one, owes for it. A total of 0 leaves the month open. */
export function ensureRentPeriod(
  property: Property,
  month: RentMonth,
  { totalKurus, debtKurus }: { totalKurus: number; debtKurus: number },
): void {
  const dueDate = dueDateOf(property, month.ym)
  const debt = {
    cariId: property.tenant_cari_account_id,
    amountKurus: debtKurus,
    description: t('errTravel.desc_rent_debt', { title: property.title, period: month.ym }),
    date: dueDate,
    dueDate,
  }
  const debtId = keepDebt(month.debt?.id ?? null, debt, { followsDates: false })
  storePeriod(property.id, month.ym, { totalKurus, debtId })
}

/** The one writer of the table: of rent months, and of commissions whose deal has ended. */
export function storePeriod(
  propertyId: number,
  period: string,
  { totalKurus, debtId }: { totalKurus: number; debtId: number | null },
): void {
  statement(`
    INSERT INTO real_estate_rent_periods (property_id, rent_period, period_total_kurus, cari_transaction_id, created_at)
    VALUES (@propertyId, @period, @totalKurus, @debtId, @now)
    ON CONFLICT (property_id, rent_period) DO UPDATE SET period_total_kurus = @totalKurus, cari_transaction_id = @debtId
  `).run({ propertyId, period, totalKurus, debtId, now: timeStamp() })
}
