type PageArgument = string | number | boolean | null | object | ((...args: never[]) => unknown)

/**
 * Source text that calls a function inside a page. Such a function is written in TypeScript like any other, but it
 * travels as text: it may use nothing from outside except its arguments and the page itself.
 */
export function pageScript<A extends PageArgument[]>(run: (...args: A) => unknown, ...args: A): string {
  const values = args.map(value => (typeof value === 'function' ? `(${value})` : JSON.stringify(value)))
  // Compilers may wrap functions in a call of __name, which the page does not have.
  return `{ const __name = value => value; (${run})(${values.join(', ')}) }`
}
