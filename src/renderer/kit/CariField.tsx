import { useMemo, useState } from 'react'
import type { AccountType } from '../../shared/api/cari'
import { useT } from '../i18n'
import { recordOption, withStoredOption } from '../utils/labels'
import { CariQuickAdd } from './CariQuickAdd'
import { FormField, type FormFieldProps } from './FormField'
import { useFocusAfter } from './focus'
import { SearchSelect } from './SearchSelect'
import { useCariNames } from './useCariNames'

interface CariFieldProps extends Omit<FormFieldProps, 'className' | 'style'> {
  name?: string
  /** The id as text; empty for none. */
  value: string
  onChange: (value: string) => void
  disabled?: boolean
  /** The choice that means none; "Select" when absent. */
  emptyLabel?: string
  /** What the record has now. It stays a choice even if the account is no longer active. */
  stored?: { id: number | null; name: string | null } | null
  /** Offers accounts of this type only. */
  accountType?: AccountType
  /** Gives the field a button with this text, which creates a customer and chooses it. */
  addLabel?: string
  title?: string
}

/** One of the active customers and suppliers. */
export function CariField(props: CariFieldProps) {
  const { label, required, error, help, hint, isWide, stored, accountType, addLabel, emptyLabel, ...control } = props
  const t = useT()
  const { names, hasFailed, isLoading } = useCariNames()
  const { id, name } = stored ?? {}
  const options = useMemo(() => {
    const offered = names.filter(account => account.is_active && (!accountType || account.account_type === accountType))
    if (!id) return offered.map(recordOption)
    const storedName = name ?? names.find(account => account.id === id)?.name ?? `#${id}`
    return withStoredOption(offered.map(recordOption), recordOption({ id, name: storedName }))
  }, [names, accountType, id, name])

  const [isAdding, setIsAdding] = useState(false)
  const addButton = useFocusAfter(isAdding)
  const choose = (id: string) => {
    control.onChange(id)
    // Or Save would still create what is typed there, and take that instead.
    if (id) setIsAdding(false)
  }

  return (
    <>
      <FormField {...{ label, required, error, help, isWide }} hint={hasFailed ? t('cari.load_error') : hint}>
        <SearchSelect
          {...control}
          {...{ options, isLoading }}
          onChange={choose}
          emptyLabel={emptyLabel ?? t('common.select')}
        />
        {addLabel && (
          <button
            ref={addButton}
            type="button"
            className="btn small quiet"
            disabled={control.disabled}
            aria-expanded={isAdding}
            onClick={() => setIsAdding(!isAdding)}
          >
            {addLabel}
          </button>
        )}
      </FormField>
      {addLabel && isAdding && (
        <CariQuickAdd onCancel={() => setIsAdding(false)} onCreated={account => choose(String(account.id))} />
      )}
    </>
  )
}
