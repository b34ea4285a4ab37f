import { fireEvent, screen, within } from '@testing-library/react'

/** What a user does on a screen, by the words that stand there. */

export function press(button: string | RegExp): void {
  fireEvent.click(screen.getByRole('button', { name: button }))
}

export function pressInDialog(button: string): void {
  fireEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: button }))
}

export function type(label: string | RegExp, value: string): void {
  fireEvent.change(screen.getByLabelText(label), { target: { value } })
}
