import { posix } from 'node:path'
import type { Rolldown } from 'vite'

/** The scripts that must be loaded before a module can run. The first one contains the module itself. */
export function getRequiredScripts(module: string, bundle: Rolldown.OutputBundle): string[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const requiredChunks = new Set(
    chunks.filter((chunk) => chunk.facadeModuleId === module || chunk.moduleIds.includes(module)),
  )
  for (const { imports } of requiredChunks) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) requiredChunks.add(chunk)
  }
  return [...requiredChunks].map((chunk) => chunk.fileName)
}

export const getRelativeAddress = (page: string, file: string) => posix.relative(posix.dirname(page), `/${file}`)
