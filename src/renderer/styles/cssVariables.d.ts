import 'react'

declare module 'react' {
  /** The kit's measures are set on the element: `style={{ '--min': '280px' }}`. */
  interface CSSProperties {
    [variable: `--${string}`]: string | number
  }
}
