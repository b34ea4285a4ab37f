import { desktop } from '../../desktop'

/** Opens a file or folder in the system's own program, whose start may take longer than a request should. */
export function openWithoutWaiting(target: string, onProblem: (problem: unknown) => void): void {
  const report = (problem: unknown) => problem && onProblem(problem)
  desktop.openPath(target).then(report, report)
}
