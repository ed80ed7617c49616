// Everything that must hold, side by side. Each check and each test counts as one in the last line.
import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const scratch = mkdtempSync(join(tmpdir(), 'test-'))
const count = { passed: 0, failed: 0 }

/** Runs a command and prints what it said only if it failed. */
async function run(name: string, command: string): Promise<boolean> {
  const started = Date.now()
  const child = spawn(`${command} 2>&1`, {
    shell: true,
    env: { ...process.env, CI: 'true', DIST: join(scratch, 'dist') },
  })
  let output = ''
  child.stdout.on('data', (text) => (output += text))
  const ok = (await new Promise((resolve) => child.on('close', resolve))) === 0
  if (!ok) console.log(output)
  console.log(`${ok ? 'ok    ' : 'FAILED'} ${name} (${((Date.now() - started) / 1000).toFixed(1)} s)`)
  return ok
}

async function check(name: string, command: string): Promise<boolean> {
  const ok = await run(name, command)
  count[ok ? 'passed' : 'failed']++
  return ok
}

async function tests(project: string): Promise<void> {
  const report = join(scratch, `${project}.json`)
  const ok = await run(
    project,
    `vitest run --project ${project} --maxWorkers 50% --reporter dot --reporter json --outputFile "${report}"`,
  )
  const { numPassedTests = 0, numFailedTests = 0 } = readReport(report)
  count.passed += numPassedTests
  // A file that does not load fails the run without failing a test.
  count.failed += ok ? 0 : Math.max(1, numFailedTests)
}

function readReport(file: string): { numPassedTests?: number; numFailedTests?: number } {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return {}
  }
}

await Promise.all([
  check('types', 'npm run --silent types'),
  check('lint', 'npm run --silent lint'),
  check('formatting', 'prettier --cache --check .'),
  tests('unit'),
  check('build', 'npm run --silent build').then((built) => (built ? tests('journeys') : undefined)),
])
rmSync(scratch, { recursive: true, force: true })
console.log(`${count.passed} passed, ${count.failed} failed`)
process.exitCode = count.failed ? 1 : 0
