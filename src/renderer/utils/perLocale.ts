/** Building a format costs more than a hundred uses of it, so each locale's is built once. */
export function perLocale<Format>(build: (locale: string) => Format): (locale: string) => Format {
  const built = new Map<string, Format>()
  return locale => {
    if (!built.has(locale)) built.set(locale, build(locale))
    return built.get(locale)!
  }
}
