import { type ComponentProps, type ReactNode, useState } from 'react'
import { type TextKey, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { RecordCashTable } from '../../kit/RecordCashTable'
import { ResumeButton } from '../../kit/ResumeButton'

export interface InlineFormProps {
  onSaved: () => void
  onCancel: () => void
}

interface MoneyForm {
  /** Of the button that opens it. */
  label: TextKey
  isPrimary?: boolean
  isHidden?: boolean
  draw: (props: InlineFormProps) => ReactNode
}

interface MovementsBlockProps extends ComponentProps<typeof RecordCashTable> {
  forms: readonly MoneyForm[]
  onChanged: () => void
}

/** A record's cash rows under the forms that add to them. One form is open at a time, in place of the buttons. */
export function MovementsBlock({ forms, onChanged, ...table }: MovementsBlockProps) {
  const t = useT()
  const [openLabel, setOpenLabel] = useState<TextKey>()
  const offered = forms.filter(form => !form.isHidden)
  const open = offered.find(form => form.label === openLabel)
  // A form that has lost its purpose is closed for good: the collection, once the record has people.
  if (openLabel && !open) setOpenLabel(undefined)
  const onCancel = () => setOpenLabel(undefined)
  const onSaved = () => {
    onCancel()
    onChanged()
  }
  // The last payment takes away the button that has the focus. Drawn anew, the first of the others takes it over.
  const buttons = (
    <div className="bar" key={offered.length}>
      {offered.map(({ label, isPrimary }) => (
        <ResumeButton key={label} label={t(label)} isPrimary={isPrimary} onClick={() => setOpenLabel(label)} />
      ))}
    </div>
  )
  return (
    <Block title={t('turizm.movements_section')} aside={!open && buttons}>
      {open?.draw({ onSaved, onCancel })}
      <RecordCashTable {...table} />
    </Block>
  )
}
