/** Builds a page's elements. A text always stays a text: nothing here parses HTML. */

export type Child = Node | string | false | null | undefined

/** `role`, `aria-…` and `data-…` become attributes, all else the element's own properties. */
type Props<Element> = Partial<Omit<Element, 'innerHTML' | 'outerHTML' | 'style' | `aria${string}`>> & {
  [attribute: `${'aria' | 'data'}-${string}`]: string
}

/** `el('p.msg.error', {}, text)`: a tag with its classes, its properties, its content. */
export function el<Tag extends keyof HTMLElementTagNameMap>(
  selector: Tag | `${Tag}.${string}`,
  props: Props<HTMLElementTagNameMap[Tag]> = {},
  ...children: Child[]
): HTMLElementTagNameMap[Tag] {
  const [tag, ...classes] = selector.split('.')
  const element = document.createElement(tag as Tag)
  if (classes.length > 0) element.className = classes.join(' ')
  element.append(...present(children))
  for (const [name, value] of Object.entries(props)) {
    if (/^(role$|aria-|data-)/.test(name)) element.setAttribute(name, value as string)
    else Object.assign(element, { [name]: value })
  }
  return element
}

/** Replaces all that the page shows. */
export function showScreen(...children: Child[]): void {
  document.getElementById('app')!.replaceChildren(...present(children))
}

/** A piece of a screen. `key` holds all that its node shows and acts on, and differs from its neighbours'. */
export interface Part<Shown extends HTMLElement = HTMLElement> {
  key: unknown
  draw(): Shown
  /** Sets what the key leaves out, on a new node and on a kept one. */
  update?(node: Shown): void
}

const shownParts = new WeakMap<HTMLElement, Map<string, HTMLElement>>()

/**
 * Makes these parts the content of `parent` and answers their nodes. A part keeps its node while its key and the
 * language stay, since a node that is replaced or moved loses a tap in progress, its focus and its typed text.
 */
export function showParts(parent: HTMLElement, parts: (Part | false | null)[]): HTMLElement[] {
  const before = shownParts.get(parent)
  const shown = new Map<string, HTMLElement>()
  for (const part of present(parts)) {
    const key = JSON.stringify([document.documentElement.lang, part.key])
    const node = before?.get(key) ?? part.draw()
    part.update?.(node)
    shown.set(key, node)
  }
  shownParts.set(parent, shown)
  return showNodes(parent, [...shown.values()])
}

/** Makes these nodes the content of `parent`, and touches none that already stands in its place. */
export function showNodes(parent: HTMLElement, nodes: HTMLElement[]): HTMLElement[] {
  for (const child of [...parent.children]) if (!nodes.includes(child as HTMLElement)) child.remove()
  for (const [index, node] of nodes.entries()) {
    if (parent.children[index] !== node) parent.insertBefore(node, parent.children[index] ?? null)
  }
  return nodes
}

/** A button that stays the same node while its label does, whatever it acts on by now. */
export function buttonPart(
  className: string,
  label: string,
  onclick: () => unknown,
  { disabled = false, pressed }: { disabled?: boolean; pressed?: boolean } = {},
): Part {
  return {
    key: [className, label],
    draw: () => el('button', { className }, label),
    update(button) {
      Object.assign(button, { onclick, disabled })
      if (pressed !== undefined) button.setAttribute('aria-pressed', String(pressed))
    },
  }
}

export function buttonRow(buttons: (Part | false)[]): Part {
  return { key: 'buttons', draw: () => el('div.foot'), update: row => showParts(row, buttons) }
}

export function textField(label: string, props: Props<HTMLInputElement> = {}): HTMLInputElement {
  return labelField(el('input', { autocomplete: 'off', ...props }), label)
}

/** On a small screen the placeholder is all the label that a field gets. */
export function labelField(field: HTMLInputElement, label: string): HTMLInputElement {
  field.placeholder = label
  field.setAttribute('aria-label', label)
  return field
}

/** Stands where a list has nothing to show. */
export function notice(text: string): HTMLElement {
  return el('p.nothing', {}, text)
}

export interface MessageLine {
  node: HTMLElement
  /** An empty text hides the line. Answers the way to take the text back, unless another one shows by then. */
  show(text: string, tone?: 'error' | 'success' | 'warning'): () => void
}

export function messageLine(): MessageLine {
  const node = el('p', { role: 'status', hidden: true })
  let latest = 0
  function show(text: string, tone = 'error'): () => void {
    const number = ++latest
    Object.assign(node, { textContent: text, className: `msg ${tone}`, hidden: !text })
    return () => {
      if (number === latest) show('')
    }
  }
  return { node, show }
}

function present<Item>(items: (Item | false | null | undefined)[]): Item[] {
  return items.filter(Boolean) as Item[]
}
