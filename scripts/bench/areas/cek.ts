import type { BenchArea } from '../area'
import { ROWS } from '../stopwatch'

export default {
  measure: bench => bench.page('menu.checks', ROWS, 'SELECT * FROM checks ORDER BY due_date'),
} satisfies BenchArea
