import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

// The headless shell has no window around its pages, and runs the journeys in half the time.
const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']

/** @returns {string | undefined} The program named in CHROMIUM, or else the first one on the PATH. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return process.env.CHROMIUM ?? NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync)
}
