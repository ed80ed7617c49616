import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

export const inRepo = (...path: string[]) => resolve(dirname(fileURLToPath(import.meta.url)), '..', ...path)

export const ALIASES = { '@': inRepo('src'), '@demo': inRepo('demo') }

/** Where the built pages go. A build empties this folder first, so an empty setting must not name the whole checkout. */
export const DIST = inRepo(process.env.DIST || 'dist')

export const TABLES = inRepo('src/common/language/tables')

export const FORMATS = inRepo('src/admin/documents/formats')

/** The two deployments that come with the repo. Both talk to the demo site. */
export const DEPLOYMENTS = {
  technician: inRepo('src/public/settings.js'),
  web: inRepo('src/public/settings.web.js'),
}
