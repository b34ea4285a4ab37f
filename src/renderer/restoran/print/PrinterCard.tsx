/*
 * Shows one printer's settings as a form with two submit buttons, one that saves and one that
 * saves and then prints a test. Both go through the same `save`; a ref set by the test button's
 * click tells them apart, and `onSaved` then either starts the test or reports the saving. The
 * test is an action of its own, so its progress and errors are kept apart from the form's.
 */
import { type ReactNode, useRef } from 'react'
import type { Done } from '../../../shared/api/contract'
import type { PrinterSettings } from '../../../shared/api/restoran'
import { type TextKey, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { Form } from '../../kit/Form'
import { useFocusAfter } from '../../kit/focus'
import { MessageLine } from '../../kit/MessageLine'
import { useAction } from '../../kit/useAction'
import { type FormState, useForm } from '../../kit/useForm'
import { PrinterFields, type PrinterList } from './PrinterFields'

interface PrinterCardProps<Settings> {
  stored: Settings
  requests: { set: (settings: Settings) => Promise<Settings>; test: () => Promise<Done> }
  texts: Record<'title' | 'hint' | 'saved' | 'test' | 'testSent', TextKey>
  exampleAddress: string
  printers: PrinterList
  /** Stands under the card's hint. */
  notice: (settings: Settings) => ReactNode
  /** The field that only this printer has. */
  children: (form: FormState<Settings>) => ReactNode
}

/** One printer's settings. The core checks them; a test saves first, so that it tries what the screen shows. */
export function PrinterCard<Settings extends PrinterSettings>(props: PrinterCardProps<Settings>) {
  const { stored, requests, texts, exampleAddress, printers, notice, children } = props
  const t = useT()
  const test = useAction()
  // A ref rather than state: the click sets it and the submit that follows reads it at once, with
  // no render between.
  const isTestWanted = useRef(false)
  // The test begins while its button is still disabled by the saving, so the action can't know where the focus was.
  const testButtonRef = useFocusAfter(test.isBusy)
  const form = useForm({
    initial: stored,
    failureText: 'restoran.action_error',
    save: async values => {
      // Read and lowered before the request goes out, so a test whose saving fails doesn't turn
      // the next plain save into a test.
      const isTest = isTestWanted.current
      isTestWanted.current = false
      test.clear()
      return { settings: await requests.set(values), isTest }
    },
    onSaved: ({ settings, isTest }) => {
      // The core's answer, not the typed values, becomes the form's new starting point.
      form.reset(settings)
      if (isTest) void test.run(() => requests.test().then(() => t(texts.testSent)), 'restoran.action_error')
      else test.setMessage(t(texts.saved))
    },
  })

  const testButton = (
    <button
      ref={testButtonRef}
      type="submit"
      className="btn"
      disabled={form.isBusy || test.isBusy}
      aria-busy={test.isBusy}
      onClick={() => {
        // The browser runs a submit button's click handler before it submits the form, so the mark
        // is in place when `save` runs.
        isTestWanted.current = true
      }}
    >
      {t(texts.test)}
    </button>
  )
  return (
    <Block title={t(texts.title)}>
      <p className="hint">{t(texts.hint)}</p>
      {notice(form.values)}
      <Form form={form} buttons={testButton}>
        <PrinterFields
          values={form.values}
          onChange={changes => form.change(changes as Partial<Settings>)}
          printers={printers}
          exampleAddress={exampleAddress}
        />
        {children(form)}
      </Form>
      <MessageLine error={test.error} message={form.isDirty ? '' : test.message} />
    </Block>
  )
}
