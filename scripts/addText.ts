// npm run text -- KEY "English" "Hindi" "Khmer" "Vietnamese" "Chinese" [KEY …]
// Adds texts to our own tables, unless a table has the key already.
import { mkdirSync, readFileSync, renameSync, rmdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { TABLES } from './paths.ts'
import { readTable, type Table } from './tables.ts'

const exceptions = JSON.parse(readFileSync(join(TABLES, 'exceptions.json'), 'utf8'))

const LANGUAGES = ['en', 'hi', 'km', 'vi', 'zh'] as const
const lock = join(TABLES, 'own/.lock')

function objection(key: string, texts: string[], known: Table): string | undefined {
  if (!/^[A-Z][A-Z0-9_]*$/.test(key) || texts.filter(Boolean).length < LANGUAGES.length)
    return `it must be a KEY followed by its text in ${LANGUAGES.join(', ')}`
  for (const [at, language] of LANGUAGES.entries()) {
    const word = language === 'en' ? null : texts[at]!.match(exceptions[language].replaced)
    if (word) return `see glossary.${language}.md for "${word[0]}"`
  }
  if (known[key] === texts[0]) return 'it is there already'
  if (key in known) return `the key is taken; it says "${known[key]}"`
}

/** An equal English text may have another meaning, and so other translations. */
function warnOfTwin(text: string, known: Table): void {
  const twin = Object.keys(known).find((key) => known[key] === text)
  if (twin) console.log(`LANG.${twin} says "${text}" too: use that if it means the same.`)
}

function write(language: string, table: Table): void {
  const file = join(TABLES, `own/${language}.json`)
  const sorted = Object.entries(table).sort(([one], [other]) => (one < other ? -1 : 1))
  writeFileSync(`${file}.new`, `${JSON.stringify(Object.fromEntries(sorted), null, 2)}\n`)
  renameSync(`${file}.new`, file)
}

function add(words: string[]): void {
  const main = readTable('en')
  const tables = LANGUAGES.map((language) => readTable(`own/${language}`))
  while (words.length) {
    const [key = '', ...texts] = words.splice(0, 1 + LANGUAGES.length)
    const known = { ...main, ...tables[0] }
    const reason = objection(key, texts, known)
    if (!reason) warnOfTwin(texts[0]!, known)
    console.log(reason ? `Not added: ${key}: ${reason}.` : `Added: ${key}: "${texts[0]}".`)
    if (!reason) texts.forEach((text, at) => (tables[at]![key] = text))
  }
  LANGUAGES.forEach((language, at) => write(language, tables[at]!))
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
