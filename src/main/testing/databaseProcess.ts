import { setDataFolder } from '../../desktop/paths'
import { getDatabase } from '../database/db'

// A process of its own for tests that end it in the middle of its work: opens the database when it is told to.
setDataFolder(process.argv[2]!)
process.once('message', () => getDatabase())
process.send!('ready')
