import { foldTextAscii } from '../../shared/textFold'
import type { GuideText, HelpSectionKeys } from './guide'

/** A section whose title matches stays whole, any other keeps the items that match; the rest falls away. */
export function searchGuide(sections: HelpSectionKeys[], text: GuideText, search: string): HelpSectionKeys[] {
  const needle = foldTextAscii(search).trim()
  if (!needle) return sections
  const matches = (key: string) => foldTextAscii(text(key)).includes(needle)
  return sections
    .map(section =>
      matches(section.title)
        ? section
        : { ...section, items: section.items.filter(({ question, answer }) => matches(question) || matches(answer)) },
    )
    .filter(({ items }) => items.length > 0)
}
