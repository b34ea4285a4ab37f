/*
 * Times the help and settings pages, the saving of the company's name and a backup, which is
 * compared with SQLite's own copy of the database.
 */
import path from 'node:path'
import type { BenchArea } from '../area'
import { TABS } from '../stopwatch'

const GUIDE = '.page .clearable'

export default {
  async measure(bench) {
    await bench.page('menu.help', GUIDE)
    await bench.page('menu.settings', TABS)
    await bench.saving("save the company's name", round => ['app.company.set', { name: `Velmo ${round}` }])
    // VACUUM INTO refuses a file that already has content, so each round needs a name of its own.
    let copy = 0
    await bench.measure(
      'a backup',
      () => bench.send(['backup.create']),
      () => bench.sql.prepare('VACUUM INTO ?').run(path.join(bench.folder, `copy-${++copy}.sqlite`)),
    )
  },
} satisfies BenchArea
