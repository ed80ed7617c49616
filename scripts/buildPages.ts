import { copyFileSync, cpSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { build } from 'vite'
import { DIST, inRepo } from './paths.ts'
import { publishedTables } from './plugins/texts.ts'

/**
 * The pages that a phone opens first are built alone, so that they carry nothing of the others. Residents open the
 * administration app on theirs: built with the other desk apps, its frame falls into twice the files and 10 KB more.
 */
export const BUILDS = {
  login: [['login.html']],
  staff: [['staff/index.html']],
  desk: [['admin/index.html'], ['vantix', 'stock', 'purchase', 'template-editor'].map((app) => `${app}/index.html`)],
}

export type BuildName = keyof typeof BUILDS

export async function buildPages(names = Object.keys(BUILDS) as BuildName[]): Promise<void> {
  rmSync(DIST, { recursive: true, force: true })
  cpSync(inRepo('src/public'), DIST, { recursive: true })
  for (const [address, table] of publishedTables()) {
    mkdirSync(dirname(join(DIST, address)), { recursive: true })
    writeFileSync(join(DIST, address), table)
  }
  for (const pages of names.flatMap((name) => BUILDS[name])) await buildTogether(pages)
  // The phone app starts at index.html; the web apps return to login.html.
  if (names.includes('login')) copyFileSync(join(DIST, 'login.html'), join(DIST, 'index.html'))
  // Browsers know the technician app as index-pc.html; the page finds out by itself whether it runs on a phone.
  if (names.includes('staff')) copyFileSync(join(DIST, 'staff/index.html'), join(DIST, 'staff/index-pc.html'))
}

const buildTogether = (pages: string[]) =>
  build({
    configFile: inRepo('vite.config.ts'),
    mode: 'production',
    logLevel: 'warn',
    build: {
      outDir: DIST,
      emptyOutDir: false,
      copyPublicDir: false,
      rolldownOptions: { input: pages.map((page) => inRepo('src', page)), checks: { pluginTimings: false } },
    },
  })
