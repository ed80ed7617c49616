// Builds if a source has changed, then serves both deployments with one demo site.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DIST, getRepoPath } from './paths.ts'

function getSourcesHash(): string {
  const listFiles = (folder: string) =>
    readdirSync(getRepoPath(folder), { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file))
  const files = [...listFiles('src'), ...listFiles('scripts'), 'vite.config.ts', 'package-lock.json']
  return createHash('sha1')
    .update(files.map((file) => `${file} ${statSync(getRepoPath(file)).mtimeMs}`).join())
    .digest('hex')
}

const hashFile = join(DIST, '.built')
const sourcesHash = getSourcesHash()
if (!existsSync(hashFile) || readFileSync(hashFile, 'utf8') !== sourcesHash) {
  console.log('Building the pages…')
  const { buildPages } = await import('./buildPages.ts')
  await buildPages()
  writeFileSync(hashFile, sourcesHash)
}

// Import these only after the build. They load Vue, and if its compiler is already loaded in development mode, the
// build uses it in that mode too.
const { serveDeployments } = await import('./serveDeployments.ts')
const { createPageHandler } = await import('./server.ts')
await serveDeployments(createPageHandler(DIST))
