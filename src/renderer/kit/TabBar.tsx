import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'

interface TabBarTab<Key extends string = string> {
  key: Key
  label: string
  icon?: ReactNode
  /** A thin line separates neighbouring tabs of different groups. */
  group?: string
}

interface TabBarProps<Key extends string> {
  tabs: readonly TabBarTab<Key>[]
  activeKey: Key
  onChange: (key: Key) => void
  ariaLabel: string
  /** A column beside the content, as in the settings. */
  isVertical?: boolean
  /** `title` stands on the page's title line; `many` puts each icon over its word, for more than seven tabs. */
  look?: 'title' | 'many'
}

/** Arrow keys move between the tabs; Enter, Space or a click shows one. */
export function TabBar<Key extends string>(props: TabBarProps<Key>) {
  const { tabs, activeKey, onChange, ariaLabel, isVertical, look } = props
  const bar = useRef<HTMLDivElement>(null)
  const [focus, setFocus] = useState({ key: activeKey, activeKey })
  if (focus.activeKey !== activeKey) setFocus({ key: activeKey, activeKey })
  const focusKey = tabs.some(tab => tab.key === focus.key) ? focus.key : activeKey

  // The newly selected tab must be seen.
  useLayoutEffect(() => {
    bar.current?.querySelector('[aria-selected="true"]')?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [activeKey])

  const onKeyDown = (event: KeyboardEvent) => {
    const position = tabs.findIndex(tab => tab.key === focusKey)
    const [forwards, backwards] = isVertical ? ['ArrowDown', 'ArrowUp'] : ['ArrowRight', 'ArrowLeft']
    const next = { [forwards]: (position + 1) % tabs.length, [backwards]: position - 1, Home: 0, End: -1 }[event.key]
    const tab = next === undefined ? undefined : tabs.at(next)
    if (!tab) return
    event.preventDefault()
    setFocus({ key: tab.key, activeKey })
    const button = bar.current?.querySelectorAll('button')[tabs.indexOf(tab)]
    button?.focus()
    button?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }

  return (
    <div
      ref={bar}
      className={look ? `tabs ${look}` : 'tabs'}
      role="tablist"
      aria-label={ariaLabel}
      aria-orientation={isVertical ? 'vertical' : undefined}
      onKeyDown={onKeyDown}
    >
      {tabs.flatMap((tab, index) => {
        const isNewGroup = index > 0 && tab.group !== tabs[index - 1]?.group
        return [
          isNewGroup && <i key={`before ${tab.key}`} aria-hidden="true" />,
          <button
            key={tab.key}
            type="button"
            role="tab"
            aria-selected={tab.key === activeKey}
            tabIndex={tab.key === focusKey ? 0 : -1}
            onClick={() => onChange(tab.key)}
          >
            {tab.icon}
            {tab.label}
          </button>,
        ]
      })}
    </div>
  )
}
