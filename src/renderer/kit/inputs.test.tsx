// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { WholeNumberInput } from './inputs'

test('a press on a number selects it for the next one typed; another press places the cursor', () => {
  render(<WholeNumberInput aria-label="Rooms" value="12" onChange={() => {}} />)
  const rooms = screen.getByLabelText<HTMLInputElement>('Rooms')
  // The form may have brought the focus before.
  act(() => rooms.focus())
  expect([fireEvent.mouseDown(rooms), rooms.selectionEnd, fireEvent.mouseDown(rooms)]).toEqual([false, 2, true])
})
