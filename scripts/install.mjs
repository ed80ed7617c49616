// Installs what is missing. Plain JavaScript, because nothing that runs TypeScript is there yet.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { findChromium } from './findChromium.mjs'

const STAMP = 'node_modules/.installed'

function run(command) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit', env })
  if (status !== 0) process.exit(status ?? 1)
}

function installPackages() {
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === wanted) return
  run(existsSync('node_modules') ? 'npm install --include=dev --no-save' : 'npm ci --include=dev')
  writeFileSync(STAMP, wanted)
}

function installChromium() {
  const found = findChromium()
  if (process.env.CHROMIUM || found?.endsWith('headless-shell')) return
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) {
    if (found) return
    console.error('The journeys need Chromium or Chrome. Install one, or name its program in CHROMIUM.')
    process.exit(1)
  }
  const install = (packages) =>
    `apt-get update -qq && apt-get install -y -qq --no-install-recommends ${packages} > /dev/null`
  if (!found) run(install('chromium fonts-noto-core'))
  run(`${install('chromium-headless-shell')} || echo 'The journeys will use the full browser.'`)
}

installPackages()
if (process.argv.includes('--browser')) installChromium()
