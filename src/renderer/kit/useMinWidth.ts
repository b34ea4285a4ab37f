import { useSyncExternalStore } from 'react'

/** Whether the window is at least so many pixels wide; for what a style sheet cannot rearrange. */
export function useMinWidth(pixels: number): boolean {
  return useSyncExternalStore(watchWindow, () => window.innerWidth >= pixels)
}

function watchWindow(onResize: () => void): () => void {
  window.addEventListener('resize', onResize)
  return () => window.removeEventListener('resize', onResize)
}
