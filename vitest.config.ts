import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'scripts/**/*.test.ts'],
    // Tests share the machine with a browser; a slow start is no failure.
    testTimeout: 20_000,
    hookTimeout: 60_000,
  },
})
