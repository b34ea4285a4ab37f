/*
 * Builds a separate page for each protocol role that has an entry script. Every such role becomes
 * a Vite environment named after it, the environments are built one after another, and the plugin
 * adds to each output the HTML that loads its script and styles.
 */
import { existsSync } from 'node:fs'
import { defineConfig, type EnvironmentOptions, type Plugin } from 'vite'
import { ROLES, type RoleName } from './src/shared/api/lan/protocol.ts'

const OLDEST_BROWSERS = ['chrome88', 'safari14.1']
const entryOf = (role: string) => `src/devices/${role}/main.ts`
/**
 * The paths are relative, so the build has to start in the project's root folder; elsewhere no
 * role would be found.
 */
const roles = Object.keys(ROLES).filter(role => existsSync(entryOf(role)))

/** The pages of phones and tablets. Each is an empty shell, one classic script and one style sheet. */
export default defineConfig({
  environments: Object.fromEntries(roles.map(role => [role, page(role)])),
  builder: {
    async buildApp(builder) {
      for (const role of roles) await builder.build(builder.environments[role]!)
    },
  },
  plugins: [shell()],
})

function page(role: string): EnvironmentOptions {
  return {
    consumer: 'client',
    build: {
      outDir: `dist/kitchen-web/${role}`,
      emptyOutDir: true,
      target: OLDEST_BROWSERS,
      cssTarget: OLDEST_BROWSERS,
      lib: { entry: entryOf(role), formats: ['iife'], name: role, fileName: () => 'page.js', cssFileName: 'page' },
    },
  }
}

function shell(): Plugin {
  return {
    name: 'shell',
    generateBundle() {
      // Looks at every module in the graph, even one whose code is dropped from the bundle.
      // Importing the shared translator is enough to stop the build, since it imports the
      // catalogs.
      const catalog = [...this.getModuleIds()].find(id => id.includes('/renderer/locales/'))
      if (catalog) this.error(`A device gets its texts from the server, but something in its page imports ${catalog}`)
      // The environment's name is the role, because the environments above are keyed by it.
      const { page } = ROLES[this.environment.name as RoleName]
      const source = `<!doctype html>
<html lang="en" dir="ltr" class="touch" data-theme="dark">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<meta name="theme-color" content="#0c1210">
<title></title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="${page}/page.css">
</head>
<body>
<div id="app"></div>
<script src="${page}/page.js"></script>
</body>
</html>
`
      this.emitFile({ type: 'asset', fileName: 'index.html', source })
    },
  }
}
