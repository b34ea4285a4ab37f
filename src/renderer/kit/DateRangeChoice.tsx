import { useState } from 'react'
import { useT } from '../i18n'
import {
  DATE_RANGE_PRESETS,
  type DateRange,
  type DateRangePreset,
  dateBounds,
  resolveDateRange,
} from '../utils/dateRangePresets'
import { todayStr } from '../utils/dates'
import { DateRangeInput, Select } from './inputs'

interface Chosen {
  preset: DateRangePreset
  from: string
  to: string
}

interface DateRangeChoiceState extends Chosen {
  change: (changes: Partial<Chosen>) => void
  /** Null while a custom date is missing. Worked out at the call, since "today" moves on while a tab stands open. */
  resolve: () => DateRange | null
  /** The same for a report in which a missing date leaves that end open. */
  bounds: () => Partial<DateRange>
}

/** `customDate` stands in both custom fields at first. */
export function useDateRangeChoice(
  start: DateRangePreset = 'this_month',
  { customDate = todayStr() } = {},
): DateRangeChoiceState {
  const [chosen, setChosen] = useState<Chosen>({ preset: start, from: customDate, to: customDate })
  return {
    ...chosen,
    change: changes => setChosen(before => ({ ...before, ...changes })),
    resolve: () => {
      const range = resolveDateRange(chosen.preset, chosen.from, chosen.to)
      return range.date_from && range.date_to ? range : null
    },
    bounds: () => {
      const { date_from, date_to } = resolveDateRange(chosen.preset, chosen.from, chosen.to)
      return dateBounds(date_from, date_to)
    },
  }
}

/** A report's period for a toolbar: the usual ones in a list, and two dates for any other. */
export function DateRangeChoice({ choice, label }: { choice: DateRangeChoiceState; label: string }) {
  const t = useT()
  const { preset, from, to, change } = choice
  return (
    <>
      <Select
        aria-label={label}
        options={DATE_RANGE_PRESETS}
        value={preset}
        onChange={(preset: DateRangePreset) => change({ preset })}
      />
      {preset === 'custom' && (
        <DateRangeInput
          from={from}
          to={to}
          fromLabel={t('raporlar.date_start_label')}
          toLabel={t('raporlar.date_end_label')}
          onChange={(from, to) => change({ from, to })}
        />
      )}
    </>
  )
}
