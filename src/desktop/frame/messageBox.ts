import type { FrameKit, MessageBoxView } from './types'

export function createMessageBox(kit: FrameKit) {
  return (box: MessageBoxView): Promise<number> =>
    kit.modal<number>(box.cancelId, (dialog, finish) => {
      const buttons = box.buttons.map((label, index) => {
        const isDefault = index === box.defaultId
        const button = kit.element('button', { className: isDefault ? 'primary' : '' }, label)
        if (isDefault) button.dataset.first = ''
        button.addEventListener('click', () => finish(index))
        return button
      })
      dialog.role = 'alertdialog'
      dialog.className = box.kind
      dialog.ariaLabel = box.title || box.message
      if (box.title) dialog.append(kit.element('h2', {}, box.title))
      if (box.message) dialog.append(kit.element('p', {}, box.message))
      if (box.detail) dialog.append(kit.element('p', { className: 'detail' }, box.detail))
      dialog.append(kit.element('footer', {}, ...buttons))
    })
}
