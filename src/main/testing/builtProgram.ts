import { type ChildProcess, spawn } from 'node:child_process'

/** Starts the program as it was built last. `connect(dataFolder)` gives a test its window. */
export function startBuiltProgram(dataFolder: string, variables: NodeJS.ProcessEnv = {}): ChildProcess {
  const env = { ...process.env, VELMO_E2E_USER_DATA: dataFolder, VELMO_AUTOMATION: '1', ...variables }
  return spawn(process.execPath, ['dist/main/main.js'], { stdio: 'inherit', env })
}
