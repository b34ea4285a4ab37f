import { type ComponentType, type FormEvent, useEffect, useRef, useState } from 'react'
import { type TextKey, useT } from '../i18n'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import {
  CashFields,
  CompanyFields,
  CurrencyFields,
  LanguageFields,
  SampleFields,
  type StepFieldsProps,
} from './StepFields'
import { saveCash, saveCompany, saveCurrency, saveSamples, saveSetupCompleted } from './saveSteps'
import { type ChangeSetup, NEW_SETUP, type Setup } from './setup'

const SETUP_STEPS = ['welcome', 'currency', 'company', 'cash', 'sample', 'done'] as const
type WizardStepKey = (typeof SETUP_STEPS)[number]

interface WizardStep {
  Fields?: ComponentType<StepFieldsProps>
  save?: (setup: Setup, change: ChangeSetup) => Promise<void>
  failureText?: TextKey
  canSkip?: boolean
}

const STEPS: Record<WizardStepKey, WizardStep> = {
  welcome: { Fields: LanguageFields },
  currency: { Fields: CurrencyFields, save: saveCurrency, failureText: 'setupWizard.currency_error', canSkip: true },
  company: { Fields: CompanyFields, save: saveCompany, failureText: 'setupWizard.company_error', canSkip: true },
  cash: { Fields: CashFields, save: saveCash, failureText: 'setupWizard.cash_error', canSkip: true },
  sample: { Fields: SampleFields, save: saveSamples },
  done: { save: saveSetupCompleted, failureText: 'setupWizard.done_error' },
}

/** Leads through the first start. Each step stores its own part, so leaving half way loses nothing. */
export function SetupWizard({ onComplete }: { onComplete: () => void }) {
  const t = useT()
  const [position, setPosition] = useState(0)
  const [setup, setSetup] = useState(NEW_SETUP)
  const { run, isBusy, error, setError } = useAction()
  const heading = useRef<HTMLHeadingElement>(null)
  const key = SETUP_STEPS[position]!
  const { Fields, save, failureText = 'common.save_error', canSkip } = STEPS[key]
  const isLast = position === SETUP_STEPS.length - 1
  const hasFailedToFinish = isLast && error !== ''

  // Screen readers announce the step, and the keyboard goes on from its beginning.
  useEffect(() => heading.current?.focus(), [position])

  const change: ChangeSetup = changes => setSetup(before => ({ ...before, ...changes }))
  const goTo = (next: number) => {
    setError('')
    setPosition(next)
  }
  const submit = (event: FormEvent) => {
    event.preventDefault()
    void run(async () => {
      await save?.(setup, change)
      if (isLast) onComplete()
      else goTo(position + 1)
    }, failureText)
  }

  const submitLabel = () => {
    if (isBusy) return t('setupWizard.busy')
    if (!isLast) return t('setupWizard.next')
    return t(hasFailedToFinish ? 'setupWizard.retry' : 'setupWizard.finish')
  }

  return (
    <div className="cover">
      <div className="plate wizard" role="dialog" aria-modal="true" aria-label={t('setupWizard.aria_label')}>
        <form noValidate onSubmit={submit}>
          <header>
            <h1>{t('setupWizard.title')}</h1>
            <span className="muted" aria-live="polite">
              {t('setupWizard.step_of', { current: position + 1, total: SETUP_STEPS.length })}
            </span>
          </header>
          <ol className="steps" aria-label={t('setupWizard.steps_label')}>
            {SETUP_STEPS.map((step, index) => (
              <li
                key={step}
                className={index < position ? 'done' : undefined}
                aria-current={index === position ? 'step' : undefined}
              >
                {t(`setupWizard.step_${step}`)}
              </li>
            ))}
          </ol>
          <div className="body">
            <h2 ref={heading} tabIndex={-1}>
              {t(`setupWizard.${key}_title`)}
            </h2>
            <p>{t(`setupWizard.${key}_desc`)}</p>
            {Fields && <Fields setup={setup} change={change} disabled={isBusy} />}
            <MessageLine error={error} />
          </div>
          <div className="foot">
            {position > 0 && (
              <button type="button" className="btn back" disabled={isBusy} onClick={() => goTo(position - 1)}>
                {t('setupWizard.back')}
              </button>
            )}
            {canSkip && (
              <button type="button" className="btn quiet" disabled={isBusy} onClick={() => goTo(position + 1)}>
                {t('setupWizard.skip')}
              </button>
            )}
            {hasFailedToFinish && (
              <button type="button" className="btn" disabled={isBusy} onClick={onComplete}>
                {t('setupWizard.continue_anyway')}
              </button>
            )}
            <button type="submit" className="btn primary" disabled={isBusy} aria-busy={isBusy}>
              {submitLabel()}
            </button>
          </div>
        </form>
      </div>
    </div>
  )
}
