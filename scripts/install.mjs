// Installs what is missing. This is plain JavaScript, because TypeScript can't run before the packages are installed.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { findChromium } from './findChromium.mjs'

const STAMP_FILE = 'node_modules/.installed'

function runCommand(command) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit', env })
  if (status !== 0) process.exit(status ?? 1)
}

function installPackages() {
  const lockFileHash = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(STAMP_FILE) && readFileSync(STAMP_FILE, 'utf8') === lockFileHash) return
  runCommand(existsSync('node_modules') ? 'npm install --include=dev --no-save' : 'npm ci --include=dev')
  writeFileSync(STAMP_FILE, lockFileHash)
}

function installChromium() {
  const browserPath = findChromium()
  if (process.env.CHROMIUM || browserPath?.endsWith('headless-shell')) return
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) {
    if (browserPath) return
    console.error('The journeys need Chromium or Chrome. Install one, or name its program in CHROMIUM.')
    process.exit(1)
  }
  const createInstallCommand = (packages) =>
    `apt-get update -qq && apt-get install -y -qq --no-install-recommends ${packages} > /dev/null`
  if (!browserPath) runCommand(createInstallCommand('chromium fonts-noto-core'))
  runCommand(`${createInstallCommand('chromium-headless-shell')} || echo 'The journeys will use the full browser.'`)
}

installPackages()
if (process.argv.includes('--browser')) installChromium()
