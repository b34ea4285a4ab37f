import { fireEvent, screen, within } from '@testing-library/react'

/** What a user does and sees on a screen, by the words that stand there. */

export function press(button: string | RegExp): void {
  fireEvent.click(screen.getByRole('button', { name: button }))
}

export function pressInDialog(button: string): void {
  fireEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: button }))
}

export function type(label: string | RegExp, value: string): void {
  fireEvent.change(screen.getByLabelText(label), { target: { value } })
}

export function chooseTab(name: string): void {
  fireEvent.click(screen.getByRole('tab', { name }))
}

/** As the browser sends it; the second of a double click has a `count` of 2. */
export function clickWithMouse(button: Element, count: number): void {
  fireEvent.mouseDown(button, { detail: count })
  fireEvent.click(button, { detail: count })
}

export function isDisabled(button: string): boolean {
  return screen.getByRole<HTMLButtonElement>('button', { name: button }).disabled
}

/** The texts of all that is refused or has failed on the screen. */
export function refusals(): (string | null)[] {
  return screen.queryAllByRole('alert').map(alert => alert.textContent)
}
