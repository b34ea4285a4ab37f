import { defineConfig } from 'vite'

/** The page. It is opened from a folder, so its addresses are relative. */
export default defineConfig({
  root: 'src/renderer',
  base: './',
  // The catalogs are read faster as JSON than as code.
  json: { stringify: true, namedExports: false },
  build: {
    outDir: '../../dist/renderer',
    emptyOutDir: true,
    target: 'chrome120',
    modulePreload: { polyfill: false },
    // The page's security policy allows fonts from files only.
    assetsInlineLimit: 0,
    // The warning is meant for scripts that travel over a network.
    chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
  },
})
