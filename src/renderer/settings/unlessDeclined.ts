import { type TextKey, t } from '../i18n'

/** The core fails a request whose last question the user answered with "no". That is no failure to report. */
export async function unlessDeclined<Answer>(request: Promise<Answer>, declinedText: TextKey): Promise<Answer | null> {
  try {
    return await request
  } catch (error) {
    if ((error as Error).message === t(declinedText)) return null
    throw error
  }
}
