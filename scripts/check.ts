// npm run check -- src/admin/billing/tariffs demo/tariffs
// Formats some folders or files, then checks their types, lint and unit tests. One after the other, to spare memory.
import { spawnSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { inRepo } from './paths.ts'

const places = process.argv.slice(2)
if (!places.length) throw new Error('Name a folder: npm run check -- src/admin/help-desk/complaints')

/** The places and what they import, in place of the whole project. Two people may check at once, so each has a file. */
function ownProject(): string {
  const name = `check.${places.join('.').replace(/\W+/g, '-').slice(0, 100)}`
  const project = {
    extends: inRepo('tsconfig.json'),
    compilerOptions: { tsBuildInfoFile: `${name}.tsbuildinfo` },
    include: [...places, 'src/**/*.d.ts'].map((place) => inRepo(place)),
  }
  const file = inRepo(`node_modules/.cache/tsconfig.${name}.json`)
  mkdirSync(inRepo('node_modules/.cache'), { recursive: true })
  writeFileSync(file, JSON.stringify(project))
  return file
}

const project = ownProject()
const steps = {
  formatting: ['prettier', '--cache', '--write', '--log-level', 'warn', ...places],
  types: ['vue-tsc', '--project', project],
  lint: ['eslint', '--cache', '--cache-location', 'node_modules/.cache/eslint', '--max-warnings', '0', ...places],
  unit: ['vitest', 'run', '--project', 'unit', '--maxWorkers', '2', '--passWithNoTests', ...places],
}

for (const [name, [command, ...words]] of Object.entries(steps)) {
  const started = Date.now()
  const { status } = spawnSync(command!, words, { stdio: 'inherit', env: { ...process.env, LINT_PROJECT: project } })
  console.log(`${status ? 'FAILED' : 'ok    '} ${name} (${((Date.now() - started) / 1000).toFixed(1)} s)`)
  if (status !== 0) process.exitCode = 1
}
