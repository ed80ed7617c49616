// Folders that stand side by side, at whatever depth, import each other one way only. Two things bind nothing here:
// an `import()`, with which a screen opens another's dialog, and the files above the folders, such as the screen that
// holds its parts and is known to them.
import { readdirSync, readFileSync } from 'node:fs'
import { posix, sep } from 'node:path'
import { expect, test } from 'vitest'
import { inRepo } from './paths.ts'

/** Each file's text, by its path below `src`. */
type Sources = Record<string, string>

/** For each folder the siblings that it imports, each with one import that shows it. */
type Graph = Map<string, Map<string, string>>

const STATIC_IMPORT = /^(?:import|export) (?:[\w\s,*{}$]+ from )?'((?:@\/|\.)[^']*)'/gm

function sourcesOf(app: string): Sources {
  const files = readdirSync(inRepo('src', app), { recursive: true, encoding: 'utf8' })
    .map((file) => posix.join(app, ...file.split(sep)))
    .filter((file) => /\.(ts|vue)$/.test(file) && !/\.test\.ts$|\/testing\//.test(file))
  return Object.fromEntries(files.map((file) => [file, readFileSync(inRepo('src', file), 'utf8')]))
}

const importsOf = (file: string, text: string) =>
  [...text.matchAll(STATIC_IMPORT)].map(([, path = '']) =>
    path.startsWith('@/') ? path.slice(2) : posix.join(posix.dirname(file), path),
  )

/** The two folders at which the paths part. None when one file lies in the other's folder or above it. */
function siblingsOf(file: string, imported: string): [string, string] | undefined {
  const from = posix.dirname(file).split('/')
  const to = posix.dirname(imported).split('/')
  const fork = from.findIndex((name, depth) => name !== to[depth])
  if (fork < 0 || fork === to.length) return undefined
  return [from.slice(0, fork + 1).join('/'), to.slice(0, fork + 1).join('/')]
}

function graphOf(sources: Sources): Graph {
  const graph: Graph = new Map()
  for (const [file, text] of Object.entries(sources)) {
    for (const imported of importsOf(file, text)) {
      const [from, to] = siblingsOf(file, imported) ?? []
      if (from && to) graph.set(from, (graph.get(from) ?? new Map()).set(to, `${file} imports ${imported}`))
    }
  }
  return graph
}

/** The imports along the shortest way from a folder back to itself. */
function circleThrough(start: string, graph: Graph): string[] | undefined {
  const ways = new Map<string, string[]>([[start, []]])
  for (const [folder, way] of ways) {
    for (const [next, example] of graph.get(folder) ?? []) {
      if (next === start) return [...way, example]
      if (!ways.has(next)) ways.set(next, [...way, example])
    }
  }
  return undefined
}

function circlesIn(sources: Sources): string[][] {
  const graph = graphOf(sources)
  return [...graph.keys()].flatMap((folder) => {
    const circle = circleThrough(folder, graph)
    // Taken out, or the same circle would be reported again from each of its folders.
    graph.delete(folder)
    return circle ? [circle] : []
  })
}

test.each(['admin', 'vantix'])('the folders of %s import each other in no circle', (app) => {
  expect(circlesIn(sourcesOf(app)), 'Move what these folders share down, or hand it in').toEqual([])
})

test('a circle is found among areas and within one, but not through a host or a lazy import', () => {
  const circles = circlesIn({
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
