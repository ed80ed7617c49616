import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

export const getRepoPath = (...path: string[]) => resolve(dirname(fileURLToPath(import.meta.url)), '..', ...path)

export const ALIASES = { '@': getRepoPath('src'), '@demo': getRepoPath('demo') }

/** Where the built pages go. A build empties this folder, so an empty DIST must not mean the whole repository. */
export const DIST = getRepoPath(process.env.DIST || 'dist')

export const TEXT_TABLES_FOLDER = getRepoPath('src/common/language/tables')

export const DOCUMENT_FORMATS_FOLDER = getRepoPath('src/admin/documents/formats')

/** The settings scripts of the two deployments in this repository. Both use the demo site. */
export const SETTINGS_FILES = {
  technician: getRepoPath('src/public/settings.js'),
  web: getRepoPath('src/public/settings.web.js'),
}
