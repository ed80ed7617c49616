import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

// The headless shell comes first, because it runs the journeys in half the time of a complete browser.
const PROGRAM_NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']

// On macOS and Windows, Chrome is not on the PATH.
const KNOWN_PATHS = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ...['ProgramFiles', 'ProgramFiles(x86)', 'LocalAppData'].map((folder) =>
    join(process.env[folder] ?? '', 'Google/Chrome/Application/chrome.exe'),
  ),
]

/**
 * @returns {string | undefined} The program in CHROMIUM, or else the first one on the PATH or in Chrome's usual
 * folders.
 */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const pathCandidates = PROGRAM_NAMES.flatMap((name) => folders.map((folder) => join(folder, name)))
  return process.env.CHROMIUM ?? [...pathCandidates, ...KNOWN_PATHS].find(existsSync)
}
