// Builds if a source has changed, then serves both deployments with one demo site.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DIST, inRepo } from './paths.ts'

function sourcesStamp(): string {
  const below = (folder: string) =>
    readdirSync(inRepo(folder), { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file))
  const files = [...below('src'), ...below('scripts'), 'vite.config.ts', 'package-lock.json']
  return createHash('sha1')
    .update(files.map((file) => `${file} ${statSync(inRepo(file)).mtimeMs}`).join())
    .digest('hex')
}

const stampFile = join(DIST, '.built')
const stamp = sourcesStamp()
if (!existsSync(stampFile) || readFileSync(stampFile, 'utf8') !== stamp) {
  console.log('Building the pages…')
  const { buildPages } = await import('./buildPages.ts')
  await buildPages()
  writeFileSync(stampFile, stamp)
}

// Not before the build: the demo site loads Vue, whose compiler would then work as it does for developers.
const { serveDeployments } = await import('./serveDeployments.ts')
const { builtPages } = await import('./server.ts')
await serveDeployments(builtPages(DIST))
