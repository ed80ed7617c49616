import { posix } from 'node:path'
import type { Rolldown } from 'vite'

/** The scripts that must be there before a module can run, its own first. */
export function filesOf(module: string, bundle: Rolldown.OutputBundle): string[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const needed = new Set(chunks.filter((chunk) => chunk.facadeModuleId === module || chunk.moduleIds.includes(module)))
  for (const { imports } of needed) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk)
  }
  return [...needed].map((chunk) => chunk.fileName)
}

export const addressFrom = (page: string, file: string) => posix.relative(posix.dirname(page), `/${file}`)
