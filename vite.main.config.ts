import { defineConfig } from 'vite'

/** The core process, bundled so that it starts fast; only the database engine stays a package of its own. */
export default defineConfig({
  // The catalogs are read faster as JSON than as code.
  json: { stringify: true, namedExports: false },
  build: {
    ssr: true,
    target: 'node22',
    outDir: 'dist/main',
    emptyOutDir: true,
    rolldownOptions: {
      input: {
        main: 'src/main/main.ts',
        // Runs in a thread of its own, started by its file name.
        readerWorker: 'src/main/services/workbook/readerWorker.ts',
        readerProcess: 'src/main/reading/readerProcess.ts',
      },
      // Shared code lies beside the entries, since it finds them by its own address.
      output: { entryFileNames: '[name].js', chunkFileNames: '[name]-[hash].js' },
    },
  },
  ssr: { noExternal: true, external: ['better-sqlite3'] },
})
