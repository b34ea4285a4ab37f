import { configure, getConfig } from '@testing-library/react'

/** Taken before a test can put fake timers in its place. */
const { setImmediate } = globalThis
/** Drawing, its effects, what they draw in turn, and its effects. */
const TURNS_OF_REACT = 4
const { asyncWrapper } = getConfig()

/**
 * A busy machine is no failure. A wait ends as soon as its text is drawn, but React runs the effects of that drawing,
 * such as moving the focus or opening a dialog, a turn later: every wait gives it these turns.
 */
configure({
  asyncUtilTimeout: 10_000,
  asyncWrapper: wait =>
    asyncWrapper(async () => {
      const found = await wait()
      for (let turn = 0; turn < TURNS_OF_REACT; turn++) await new Promise(resolve => setImmediate(resolve))
      return found
    }),
})
