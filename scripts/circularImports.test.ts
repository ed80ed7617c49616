// Sibling folders, at any depth, must not have circular imports: if A imports B, then B must not import A, also not
// through other folders. Two kinds of imports are ignored: `import()`, with which a screen opens a dialog of another
// folder, and imports between a file and the subfolders of its own folder.
import { readdirSync, readFileSync } from 'node:fs'
import { posix, sep } from 'node:path'
import { expect, test } from 'vitest'
import { getRepoPath } from './paths.ts'

/** Each file's text, by its path below `src`. */
type SourceTexts = Record<string, string>

/** For each folder, the sibling folders that it imports, each with one such import as an example. */
type FolderImports = Map<string, Map<string, string>>

const STATIC_IMPORT = /^(?:import|export) (?:[\w\s,*{}$]+ from )?'((?:@\/|\.)[^']*)'/gm

function readSources(app: string): SourceTexts {
  const files = readdirSync(getRepoPath('src', app), { recursive: true, encoding: 'utf8' })
    .map((file) => posix.join(app, ...file.split(sep)))
    .filter((file) => /\.(ts|vue)$/.test(file) && !/\.test\.ts$|\/testing\//.test(file))
  return Object.fromEntries(files.map((file) => [file, readFileSync(getRepoPath('src', file), 'utf8')]))
}

const findImports = (file: string, text: string) =>
  [...text.matchAll(STATIC_IMPORT)].map(([, path = '']) =>
    path.startsWith('@/') ? path.slice(2) : posix.join(posix.dirname(file), path),
  )

/** The sibling folders at which the two paths diverge. Undefined if the folder of one file contains the other file. */
function findSiblingFolders(file: string, imported: string): [string, string] | undefined {
  const from = posix.dirname(file).split('/')
  const to = posix.dirname(imported).split('/')
  const forkDepth = from.findIndex((name, depth) => name !== to[depth])
  if (forkDepth < 0 || forkDepth === to.length) return undefined
  return [from.slice(0, forkDepth + 1).join('/'), to.slice(0, forkDepth + 1).join('/')]
}

function createFolderImports(sources: SourceTexts): FolderImports {
  const folderImports: FolderImports = new Map()
  for (const [file, text] of Object.entries(sources)) {
    for (const imported of findImports(file, text)) {
      const [from, to] = findSiblingFolders(file, imported) ?? []
      if (from && to)
        folderImports.set(from, (folderImports.get(from) ?? new Map()).set(to, `${file} imports ${imported}`))
    }
  }
  return folderImports
}

/** The shortest chain of imports that leads from a folder back to itself. */
function findImportCircle(start: string, folderImports: FolderImports): string[] | undefined {
  const pathsFromStart = new Map<string, string[]>([[start, []]])
  for (const [folder, path] of pathsFromStart) {
    for (const [importedFolder, exampleImport] of folderImports.get(folder) ?? []) {
      if (importedFolder === start) return [...path, exampleImport]
      if (!pathsFromStart.has(importedFolder)) pathsFromStart.set(importedFolder, [...path, exampleImport])
    }
  }
  return undefined
}

function findImportCircles(sources: SourceTexts): string[][] {
  const folderImports = createFolderImports(sources)
  return [...folderImports.keys()].flatMap((folder) => {
    const circle = findImportCircle(folder, folderImports)
    // Remove the folder. Otherwise the same circle would be reported again for each of its folders.
    folderImports.delete(folder)
    return circle ? [circle] : []
  })
}

test.each(['admin', 'vantix'])('the folders of %s have no circular imports', (app) => {
  expect(findImportCircles(readSources(app)), 'Move what these folders share down, or hand it in').toEqual([])
})

test('circular imports are found at every depth, except through a parent folder or import()', () => {
  const circles = findImportCircles({
    'app/billing/bills/list.ts': "import {\n  plan,\n} from '../plans/plan'\nimport { unit } from '@/app/units/unit'",
    'app/billing/plans/plan.ts': "import type { Tax } from '@/app/billing/taxes/tax'",
    'app/billing/taxes/tax.ts': "export * from '../bills/list'",
    'app/units/unit.ts': "import '../billing/plans/plan'\nimport { tab } from './tabs/tab'",
    'app/units/tabs/tab.ts': "import { unit } from '../unit'\nconst open = () => import('@/app/gate/pass')",
    'app/gate/pass.ts': "import { unit } from '../units/unit'",
  })
  expect(circles).toEqual([
    [
      'app/billing/bills/list.ts imports app/billing/plans/plan',
      'app/billing/plans/plan.ts imports app/billing/taxes/tax',
      'app/billing/taxes/tax.ts imports app/billing/bills/list',
    ],
    ['app/billing/bills/list.ts imports app/units/unit', 'app/units/unit.ts imports app/billing/plans/plan'],
  ])
})
