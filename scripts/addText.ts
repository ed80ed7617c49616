// npm run text -- KEY "English" "Hindi" "Khmer" "Vietnamese" "Chinese" [KEY …]
// Adds texts to our own tables, unless a table has the key already.
import { mkdirSync, readFileSync, renameSync, rmdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { TEXT_TABLES_FOLDER } from './paths.ts'
import { readTextTable, type TextTable } from './tables.ts'

const glossaryRules = JSON.parse(readFileSync(join(TEXT_TABLES_FOLDER, 'exceptions.json'), 'utf8'))

const LANGUAGES = ['en', 'hi', 'km', 'vi', 'zh'] as const
const LOCK_FOLDER = join(TEXT_TABLES_FOLDER, 'own/.lock')

function findProblem(key: string, texts: string[], existingTexts: TextTable): string | undefined {
  if (!/^[A-Z][A-Z0-9_]*$/.test(key) || texts.filter(Boolean).length < LANGUAGES.length)
    return `it must be a KEY followed by its text in ${LANGUAGES.join(', ')}`
  for (const [at, language] of LANGUAGES.entries()) {
    const replacedWord = language === 'en' ? null : texts[at]!.match(glossaryRules[language].replaced)
    if (replacedWord) return `see glossary.${language}.md for "${replacedWord[0]}"`
  }
  if (existingTexts[key] === texts[0]) return 'it is there already'
  if (key in existingTexts) return `the key is taken; it says "${existingTexts[key]}"`
}

/** Only a warning, because the same English text may have another meaning, and so need other translations. */
function warnIfTextExists(text: string, existingTexts: TextTable): void {
  const existingKey = Object.keys(existingTexts).find((key) => existingTexts[key] === text)
  if (existingKey) console.log(`LANG.${existingKey} says "${text}" too: use that if it means the same.`)
}

function writeTable(language: string, table: TextTable): void {
  const file = join(TEXT_TABLES_FOLDER, `own/${language}.json`)
  const sorted = Object.entries(table).sort(([one], [other]) => (one < other ? -1 : 1))
  writeFileSync(`${file}.new`, `${JSON.stringify(Object.fromEntries(sorted), null, 2)}\n`)
  renameSync(`${file}.new`, file)
}

function addTexts(args: string[]): void {
  const productTexts = readTextTable('en')
  const ownTables = LANGUAGES.map((language) => readTextTable(`own/${language}`))
  while (args.length) {
    const [key = '', ...texts] = args.splice(0, 1 + LANGUAGES.length)
    const existingTexts = { ...productTexts, ...ownTables[0] }
    const problem = findProblem(key, texts, existingTexts)
    if (!problem) warnIfTextExists(texts[0]!, existingTexts)
    console.log(problem ? `Not added: ${key}: ${problem}.` : `Added: ${key}: "${texts[0]}".`)
    if (!problem) texts.forEach((text, at) => (ownTables[at]![key] = text))
  }
  LANGUAGES.forEach((language, at) => writeTable(language, ownTables[at]!))
}

/** Without the lock, two runs at the same time would overwrite each other's texts. */
async function acquireLock(triesLeft = 100): Promise<void> {
  try {
    mkdirSync(LOCK_FOLDER)
  } catch (error) {
    if (!triesLeft) throw error
    await sleep(100)
    await acquireLock(triesLeft - 1)
  }
}

await acquireLock()
try {
  addTexts(process.argv.slice(2))
} finally {
  rmdirSync(LOCK_FOLDER)
}
