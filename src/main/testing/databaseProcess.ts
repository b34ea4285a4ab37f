/*
 * Sets its folders, then opens the database at the parent's first message, already listening when
 * it reports ready.
 */
import path from 'node:path'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { getDatabase } from '../database/db'

// Opens the database, for `workUntilKilled`.
const folder = process.argv[2]!
setDataFolder(folder)
setLogFolder(path.join(folder, 'logs'))
process.once('message', () => getDatabase())
process.send!('ready')
