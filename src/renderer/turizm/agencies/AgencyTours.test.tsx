// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, test, vi } from 'vitest'
import type { TourListRow } from '../../../shared/api/turizm'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { press, type } from '../../testing/user'
import { AgencyTours } from './AgencyTours'

vi.mock('../../api', () => import('../../testing/fakeApi'))
afterEach(cleanup)

test("a late answer leaves the next tour's form open", async () => {
  setLanguage('en')
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([])
  const tour = (id: number, name: string) =>
    ({ id, name, agency_net_kurus: 100_00, agency_paid_kurus: 0, agency_remaining_kurus: 100_00 }) as TourListRow
  let answer = (_: unknown) => {}
  vi.mocked(api.turizm.tours.recordAgencyPayment).mockReturnValue(new Promise(resolve => (answer = resolve)) as never)
  render(<AgencyTours tours={[tour(1, 'Ege'), tour(2, 'Van')]} onCollected={() => {}} />)
  const collect = (row: number) => fireEvent.click(screen.getAllByRole('button', { name: /Collect/ })[row]!)
  collect(0)
  type(/^Amount/, '40')
  press('Confirm')
  collect(1)
  await act(async () => answer({}))
  screen.getByLabelText(/^Amount/)
})
