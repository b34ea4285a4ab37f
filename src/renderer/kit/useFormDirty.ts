import { useState } from 'react'

interface FormDirty<Values> {
  isDirty: (values: Values) => boolean
  /** Takes these values as the saved state. */
  resetDirty: (values: Values) => void
  /** The same for some of them. */
  acceptValues: (values: Partial<Values>) => void
}

/** Compares a form's values with the state that was last loaded or saved. */
export function useFormDirty<Values>(initialValues: Values): FormDirty<Values> {
  const [snapshot, setSnapshot] = useState(() => JSON.stringify(initialValues))
  return {
    isDirty: values => JSON.stringify(values) !== snapshot,
    resetDirty: values => setSnapshot(JSON.stringify(values)),
    acceptValues: values => setSnapshot(before => JSON.stringify({ ...JSON.parse(before), ...values })),
  }
}
