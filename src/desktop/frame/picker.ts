import type { Folder, FolderEntry, FrameKit, PickerView } from './types'

/** Chooses files or a folder. The core reads the folders; this only shows them. */
export function createPicker(kit: FrameKit) {
  return (view: PickerView): Promise<string[] | null> =>
    kit.modal<string[] | null>(null, (dialog, finish) => {
      const { texts, pick } = view
      const picksFolder = pick === 'folder'
      const chosen = new Set<string>()
      let folder: Folder | null = null
      let opening: ReturnType<typeof setTimeout> | undefined

      const address = kit.element('input', { spellcheck: false, ariaLabel: texts.name! })
      const up = kit.element('button', { className: 'up', title: texts.parentFolder! }, '↑')
      const places = kit.element('div', { className: 'places' })
      const list = kit.element('div', { className: 'entries', role: 'listbox', tabIndex: 0, ariaLabel: view.title })
      const note = kit.element('p', { className: 'note', role: 'status' })
      const newFolder = kit.element('button', { hidden: !picksFolder }, texts.newFolder!)
      const cancel = kit.element('button', {}, texts.cancel!)
      const accept = kit.element('button', { className: 'primary' }, picksFolder ? texts.choose! : texts.open!)
      const filterText = view.filter ? `${view.filter.name} (${view.filter.extensions.join(', ')})` : ''
      list.ariaMultiSelectable = String(pick === 'files')

      for (const place of view.places) {
        const button = kit.element('button', {}, place.name)
        button.addEventListener('click', () => open(place.path))
        places.append(button)
      }
      up.addEventListener('click', () => folder?.parent && open(folder.parent))
      cancel.addEventListener('click', () => finish(null))
      accept.addEventListener('click', acceptChoice)
      newFolder.addEventListener('click', nameNewFolder)
      list.addEventListener('keydown', onListKey)
      address.addEventListener('keydown', event => {
        if (event.key !== 'Enter') return
        event.preventDefault()
        open(address.value)
      })

      dialog.className = 'picker'
      dialog.ariaLabel = view.title
      dialog.append(
        kit.element('h2', {}, view.title),
        kit.element('div', { className: 'address' }, up, address),
        kit.element('div', { className: 'folders' }, places, list),
        kit.element('footer', {}, newFolder, note, cancel, accept),
      )
      open(view.startFolder)

      async function open(path: string): Promise<void> {
        clearTimeout(opening)
        const own = setTimeout(() => {
          note.textContent = texts.opening!
        }, 300)
        opening = own
        const answer = (await kit.ask('readFolder', path, {
          foldersOnly: picksFolder,
          extensions: view.filter?.extensions ?? null,
        })) as { folder?: Folder; file?: string }
        // A network drive that is away answers only after many seconds, and the user may have gone elsewhere.
        if (opening !== own) return
        clearTimeout(own)
        if (answer.file && !picksFolder) return finish([answer.file])
        if (!answer.folder) {
          note.textContent = texts.cannotRead!
          return
        }
        folder = answer.folder
        chosen.clear()
        address.value = folder.path
        up.disabled = !folder.parent
        note.textContent = folder.entries.length ? filterText : texts.emptyFolder!
        list.replaceChildren(...folder.entries.map(row))
        update()
        ;((list.firstElementChild as HTMLElement) ?? list).focus()
      }

      function row(entry: FolderEntry): HTMLElement {
        const element = kit.element(
          'div',
          { role: 'option', tabIndex: -1, className: entry.isFolder ? 'folder' : 'file' },
          kit.element('span', {}, entry.name),
          kit.element('small', {}, entry.modified),
        )
        element.dataset.path = entry.path
        element.addEventListener('click', () => {
          element.focus()
          choose(entry)
        })
        element.addEventListener('dblclick', () => activate(entry))
        return element
      }

      function choose(entry: FolderEntry): void {
        const wasChosen = chosen.has(entry.path)
        if (pick !== 'files' || entry.isFolder) chosen.clear()
        if (pick === 'files' && wasChosen) chosen.delete(entry.path)
        else if (entry.isFolder === picksFolder) chosen.add(entry.path)
        update()
      }

      function activate(entry: FolderEntry): void {
        if (entry.isFolder) open(entry.path)
        else finish([...new Set([...chosen, entry.path])])
      }

      function update(): void {
        for (const element of list.children as Iterable<HTMLElement>) {
          element.ariaSelected = String(chosen.has(element.dataset.path!))
        }
        accept.disabled = !picksFolder && chosen.size === 0
      }

      function acceptChoice(): void {
        if (chosen.size) finish([...chosen])
        else if (picksFolder && folder) finish([folder.path])
      }

      function onListKey(event: KeyboardEvent): void {
        const rows = [...list.children] as HTMLElement[]
        const now = rows.indexOf(document.activeElement as HTMLElement)
        const entry = folder?.entries[now]
        const goal = {
          ArrowDown: now + 1,
          ArrowUp: Math.max(0, now - 1),
          Home: 0,
          End: rows.length - 1,
          PageDown: Math.min(now + 10, rows.length - 1),
          PageUp: Math.max(now - 10, 0),
        }[event.key]
        if (event.target instanceof HTMLInputElement) return
        if (goal !== undefined) rows[goal]?.focus()
        else if (event.key === 'Backspace' && folder?.parent) open(folder.parent)
        else if (event.key === ' ' && entry) choose(entry)
        else if (event.key === 'Enter' && entry) activate(entry)
        else return
        event.preventDefault()
      }

      /** A first row to type the name in; Enter makes the folder and goes into it. */
      function nameNewFolder(): void {
        if (!folder) return
        const parent = folder.path
        const input = kit.element('input', { value: texts.newFolder!, ariaLabel: texts.newFolder! })
        const line = kit.element('div', { className: 'folder naming' }, input)
        input.addEventListener('keydown', async event => {
          if (event.key === 'Escape') {
            event.preventDefault()
            line.remove()
            list.focus()
          }
          if (event.key !== 'Enter') return
          event.preventDefault()
          const made = (await kit.ask('createFolder', parent, input.value)) as string | null
          if (made) open(made)
          else note.textContent = texts.cannotCreate!
        })
        list.prepend(line)
        input.select()
      }
    })
}
