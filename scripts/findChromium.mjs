import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

// The headless shell has no window around its pages, and runs the journeys in half the time.
const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']

// A Mac and Windows don't put Chrome on the PATH.
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ...['ProgramFiles', 'ProgramFiles(x86)', 'LocalAppData'].map((folder) =>
    join(process.env[folder] ?? '', 'Google/Chrome/Application/chrome.exe'),
  ),
]

/** @returns {string | undefined} The program named in CHROMIUM, or else the first one on the PATH or where Chrome lies. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)))
  return process.env.CHROMIUM ?? [...onPath, ...PLACES].find(existsSync)
}
