import { spawnSync } from 'node:child_process'

/**
 * The data folder's name has letters beyond ASCII. On a Linux system without a UTF-8 locale, a browser whose profile
 * lies there stands still for seconds at a time, so it gets one. Its language stays the user's.
 */
export function browserEnvironment(): NodeJS.ProcessEnv {
  const { env, platform } = process
  if (platform !== 'linux' || isUtf8Locale()) return env
  return { ...env, LC_ALL: 'C.UTF-8', LANGUAGE: env.LANGUAGE || env.LC_ALL || env.LC_MESSAGES || env.LANG || '' }
}

/** The variables may name a locale that is not installed, so the system is asked. */
function isUtf8Locale(): boolean {
  return spawnSync('locale', ['charmap'], { encoding: 'utf8' }).stdout?.trim() === 'UTF-8'
}
