// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PropertyPhoto, PropertyRecord } from '../../../shared/api/emlak'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { press, pressInDialog } from '../../testing/user'
import { PropertyForm } from '../form/PropertyForm'
import { DetailPhotos } from './DetailPhotos'
import { PhotoLightbox } from './PhotoLightbox'
import { enqueue, type Purpose } from './photoQueue'

vi.mock('../../api', () => import('../../testing/fakeApi'))

const { photos, properties } = api.emlak
const FLAT = { id: 7, photos: [] } as unknown as PropertyRecord
/**
 * The file name follows the id, so each photo has its own key in the thumbnail map.
 */
const photoOf = (id: number) => ({ id, file_path: `${id}.jpg` }) as PropertyPhoto
const addedTokens = () => vi.mocked(photos.add).mock.calls.map(([, token]) => token)

beforeEach(() => {
  setLanguage('en')
  vi.mocked(photos.selectFiles).mockResolvedValue(['a', 'b', 'c'].map(token => ({ token, name: `${token}.jpg` })))
  // The first photo is stored and the second refused. A third call gets whatever the test itself
  // sets as the lasting answer.
  vi.mocked(photos.add).mockResolvedValueOnce(photoOf(1)).mockRejectedValueOnce(new Error('Too large.'))
})
afterEach(() => {
  cleanup()
  // Also drops the single answers a test left unused, which would otherwise be handed out in the
  // next one.
  vi.resetAllMocks()
})

test('two thumbnails are read at a time, the viewer goes first, and what is taken back is never read', async () => {
  // An entry appears when its read starts, so the order of the keys is the order of starting.
  // Calling the value ends that read.
  const ends = new Map<string, () => void>()
  const read = (name: string, purpose: Purpose = 'thumbnail') =>
    enqueue(purpose, () => new Promise(end => ends.set(name, end)))
  const startedAfter = async (name: string) => {
    ends.get(name)!()
    // A timer comes after the pending promise steps, and in those the queue has already started
    // what is next.
    await new Promise(resolve => setTimeout(resolve))
    return [...ends.keys()].join('')
  }
  // The first two fill both thumbnail places at once, and the other three wait.
  const [, , withdrawC] = ['a', 'b', 'c', 'd', 'e'].map(name => read(name))
  // Starts at once as well, since the viewer has a place of its own.
  read('V', 'viewer')
  withdrawC!()
  // One thumbnail place is free now, but none starts while the viewer reads.
  expect(await startedAfter('a')).toBe('abV')
  // With the viewer done, d takes the free place, c having been taken back. Together with b that
  // makes two again, so e waits.
  expect(await startedAfter('V')).toBe('abVd')
  expect(await startedAfter('b')).toBe('abVde')
  // The queue's counts live as long as its module, so reads left open would keep their places in
  // the tests below.
  for (const end of ends.values()) end()
})

test('the detail stops at a refused photo and shows those before it', async () => {
  vi.mocked(photos.list).mockResolvedValue([photoOf(1)])
  function Detail() {
    const action = useAction()
    return (
      <>
        <MessageLine error={action.error} />
        <DetailPhotos property={FLAT} action={action} />
      </>
    )
  }
  render(<Detail />)
  press('+ Add Photo')
  await screen.findByText('Too large.')
  // The refusal ends the loop, so c is never sent.
  expect(addedTokens()).toEqual(['a', 'b'])
  expect(screen.getAllByRole('listitem')).toHaveLength(1)
})

test('the form adds its photos after the save, and is left once a refused one has been named', async () => {
  vi.mocked(api.cari.listNames).mockResolvedValue([])
  vi.mocked(properties.create).mockResolvedValue(FLAT)
  vi.mocked(photos.add).mockResolvedValue(photoOf(2))
  const onSaved = vi.fn()
  render(<PropertyForm propertyId={null} onSaved={onSaved} onCancel={() => {}} />)
  press('+ Add Photo')
  await screen.findByText('c.jpg')
  // Three photos are waiting, so leaving brings up a question. Its own Cancel stays in the form,
  // and the photos must still be there for the save.
  press('Cancel')
  pressInDialog('Cancel')
  fireEvent.change(screen.getByRole('textbox', { name: /^Title/ }), { target: { value: 'Flat' } })
  press('Save')
  await screen.findByText('b.jpg: Too large.')
  // Unlike in the detail, c is sent although b was refused, and onSaved waits until the message is
  // closed.
  expect([addedTokens(), onSaved.mock.calls]).toEqual([['a', 'b', 'c'], []])
  pressInDialog('Close')
  await waitFor(() => expect(onSaved).toHaveBeenCalledWith(7))
})

test('the viewer goes round, also past a photo that cannot be read', async () => {
  vi.mocked(photos.read).mockRejectedValue(new Error('gone'))
  const onIndex = vi.fn()
  render(<PhotoLightbox photos={[1, 2, 3].map(photoOf)} index={0} onIndex={onIndex} onClose={() => {}} />)
  await screen.findByText('Photo file not found')
  // The index stays 0 because onIndex is a mock, so both keys count from the first photo: back to
  // 2, on to 1.
  for (const key of ['ArrowLeft', 'ArrowRight']) fireEvent.keyDown(document.body, { key })
  expect(onIndex.mock.calls).toEqual([[2], [1]])
})
