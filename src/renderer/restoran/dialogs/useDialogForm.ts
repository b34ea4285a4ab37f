import { type FieldErrors, type FormState, useForm } from '../../kit/useForm'
import { failureText, useEditor } from '../tab/editor'
import { useIsShown } from '../useIsShown'

interface DialogFormOptions<Values> {
  initial: Values
  check?: (values: Values) => FieldErrors<Values>
  save: (values: Values) => Promise<unknown>
}

/** The form of one of the editor's dialogs, which closes when it is saved. */
export function useDialogForm<Values extends object>({
  save,
  ...options
}: DialogFormOptions<Values>): FormState<Values> {
  const { closeDialog } = useEditor()
  const { isShown, watch } = useLateFailure()
  return useForm({
    ...options,
    save: values => watch(save(values)),
    // By now another dialog may stand in its place.
    onSaved: () => isShown.current && closeDialog(),
    failureText: 'restoran.action_error',
    asksBeforeLeaving: false,
  })
}

/**
 * Escape closes a dialog also while its request runs. A refusal that comes after that goes to the editor's error line,
 * or a refused payment would look taken.
 */
export function useLateFailure() {
  const { action } = useEditor()
  const isShown = useIsShown()
  const watch = <Answer>(request: Promise<Answer>) =>
    request.catch(failure => {
      if (!isShown.current) action.setError(failureText(failure))
      throw failure
    })
  return { isShown, watch }
}
