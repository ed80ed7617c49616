// npm run text -- KEY "English text" [KEY "English text" …]
// Adds texts to our own English table, unless a table has the key or the very text already.
import { mkdirSync, renameSync, rmdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { TABLES } from './paths.ts'
import { readTable } from './tables.ts'

const file = join(TABLES, 'own/en.json')
const lock = `${file}.lock`

function add(words: string[]): void {
  const main = readTable('en')
  const own = readTable('own/en')
  for (let at = 0; at < words.length; at += 2) {
    const [key = '', text] = words.slice(at, at + 2)
    const known = { ...main, ...own }
    const twin = known[key] === text ? key : Object.keys(known).find((other) => known[other] === text)
    if (!text || !/^[A-Z][A-Z0-9_]*$/.test(key)) console.log(`Not added: "${key}" must be a KEY followed by its text.`)
    else if (twin === key) continue
    else if (twin) console.log(`Not added: ${key}. Use LANG.${twin}, which says "${text}".`)
    else if (key in known) console.log(`Not added: ${key} is taken; it says "${known[key]}".`)
    else own[key] = text
  }
  const sorted = Object.entries(own).sort(([one], [other]) => (one < other ? -1 : 1))
  writeFileSync(`${file}.new`, `${JSON.stringify(Object.fromEntries(sorted), null, 2)}\n`)
  renameSync(`${file}.new`, file)
}

/** Two runs at once would lose one's texts. */
async function takeLock(tries = 100): Promise<void> {
  try {
    mkdirSync(lock)
  } catch (error) {
    if (!tries) throw error
    await sleep(100)
    await takeLock(tries - 1)
  }
}

await takeLock()
try {
  add(process.argv.slice(2))
} finally {
  rmdirSync(lock)
}
