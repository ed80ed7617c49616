// Runs all checks and tests at the same time. In the totals of the last line, each check and each test counts as one.
import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const tempFolder = mkdtempSync(join(tmpdir(), 'test-'))
const totals = { passed: 0, failed: 0 }

/** Runs a command, and prints its output only if it fails. */
async function runCommand(name: string, command: string): Promise<boolean> {
  const startTime = Date.now()
  const child = spawn(`${command} 2>&1`, {
    shell: true,
    env: { ...process.env, CI: 'true', DIST: join(tempFolder, 'dist') },
  })
  let output = ''
  child.stdout.on('data', (text) => (output += text))
  const hasPassed = (await new Promise((resolve) => child.on('close', resolve))) === 0
  if (!hasPassed) console.log(output)
  console.log(`${hasPassed ? 'ok    ' : 'FAILED'} ${name} (${((Date.now() - startTime) / 1000).toFixed(1)} s)`)
  return hasPassed
}

async function runCheck(name: string, command: string): Promise<boolean> {
  const hasPassed = await runCommand(name, command)
  totals[hasPassed ? 'passed' : 'failed']++
  return hasPassed
}

async function runTests(project: string): Promise<void> {
  const reportFile = join(tempFolder, `${project}.json`)
  const hasPassed = await runCommand(
    project,
    `vitest run --project ${project} --maxWorkers 50% --reporter dot --reporter json --outputFile "${reportFile}"`,
  )
  const { numPassedTests = 0, numFailedTests = 0 } = readReport(reportFile)
  totals.passed += numPassedTests
  // If a test file can't be loaded, the run fails but no single test does. That counts as one failure.
  totals.failed += hasPassed ? 0 : Math.max(1, numFailedTests)
}

function readReport(file: string): { numPassedTests?: number; numFailedTests?: number } {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return {}
  }
}

await Promise.all([
  runCheck('types', 'npm run --silent types'),
  runCheck('lint', 'npm run --silent lint'),
  runCheck('formatting', 'prettier --cache --check .'),
  runTests('unit'),
  runCheck('build', 'npm run --silent build').then((isBuilt) => (isBuilt ? runTests('journeys') : undefined)),
])
rmSync(tempFolder, { recursive: true, force: true })
console.log(`${totals.passed} passed, ${totals.failed} failed`)
process.exitCode = totals.failed ? 1 : 0
