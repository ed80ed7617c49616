// npm run check -- src/admin/billing/tariffs demo/tariffs
// Formats some folders or files, then checks their types, lint and unit tests. The steps run one after the other,
// because together they would need too much memory.
import { spawnSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { getRepoPath } from './paths.ts'

const paths = process.argv.slice(2)
if (!paths.length) throw new Error('Name a folder: npm run check -- src/admin/help-desk/complaints')

/**
 * Writes a TypeScript project with only `paths` and what they import. The file's name depends on the paths, so that two
 * people can run checks at the same time.
 */
function writeProjectFile(): string {
  const name = `check.${paths.join('.').replace(/\W+/g, '-').slice(0, 100)}`
  const config = {
    extends: getRepoPath('tsconfig.json'),
    compilerOptions: { tsBuildInfoFile: `${name}.tsbuildinfo` },
    include: [...paths, 'src/**/*.d.ts'].map((path) => getRepoPath(path)),
  }
  const file = getRepoPath(`node_modules/.cache/tsconfig.${name}.json`)
  mkdirSync(getRepoPath('node_modules/.cache'), { recursive: true })
  writeFileSync(file, JSON.stringify(config))
  return file
}

const projectFile = writeProjectFile()
const steps = {
  formatting: ['prettier', '--cache', '--write', '--log-level', 'warn', ...paths],
  types: ['vue-tsc', '--project', projectFile],
  lint: ['eslint', '--cache', '--cache-location', 'node_modules/.cache/eslint', '--max-warnings', '0', ...paths],
  unit: ['vitest', 'run', '--project', 'unit', '--maxWorkers', '2', '--passWithNoTests', ...paths],
}

for (const [name, [command, ...args]] of Object.entries(steps)) {
  const startTime = Date.now()
  const { status } = spawnSync(command!, args, { stdio: 'inherit', env: { ...process.env, LINT_PROJECT: projectFile } })
  console.log(`${status ? 'FAILED' : 'ok    '} ${name} (${((Date.now() - startTime) / 1000).toFixed(1)} s)`)
  if (status !== 0) process.exitCode = 1
}
