// Each new English text needs four translations. exceptions.json lists the keys for which another rule applies.
import { readdirSync, readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import exceptions from './exceptions.json'

type Table = Record<string, string>

const readTable = (name: string): Table => JSON.parse(readFileSync(`src/common/language/tables/${name}.json`, 'utf8'))
const findKeys = (table: Table, isWrong: (text: string, key: string) => unknown) =>
  Object.keys(table).filter((key) => isWrong(table[key]!, key))

const productTexts = readTable('en')
const ownTexts = readTable('own/en')
const english = { ...productTexts, ...ownTexts }

const keysUsedInCode = new Set(
  readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.(ts|vue)$/.test(file))
    .flatMap((file) => readFileSync(`src/${file}`, 'utf8').match(/(?<=\bLANG\.)\w+|(?<=\bLANG\[')[^']+/g) ?? []),
)

const SCRIPTS = {
  hi: /\p{Script=Devanagari}/u,
  km: /\p{Script=Khmer}/u,
  vi: /[\u00c0-\u01b0\u1ea0-\u1ef9]/,
  zh: /\p{Script=Han}/u,
}

const MARKUP = /<\/?[a-z]+>|[\r\n]/i

test('English has all its texts, each key once, as plain text', () => {
  expect(Object.keys(productTexts)).toHaveLength(3755)
  expect(findKeys(ownTexts, (_, key) => key in productTexts)).toEqual([])
  expect(findKeys(english, (text) => typeof text !== 'string')).toEqual(['PUNCH_MISS_REASONS'])
  expect(findKeys(english, (text) => !text.length || MARKUP.test(text))).toEqual([])
})

test('no editor has corrected the unusual keys and texts', () => {
  expect(productTexts).toMatchObject({
    'LAST_10_TRANSACTION ': 'Last 10 Transaction',
    LAST_10_TRANSACTION: 'Last 10 Transactions',
    'OFF-DUTY': 'OFF DUTY',
    OFF_DUTY: 'OFF-DUTY',
    DAY_THU: 'THR',
    DO_YOU_WANT_TO_DELETE__PAYMENT_FOR_UNIT_NO: 'Do you want to delete payment? for Unit No: ',
  })
})

describe.each(['hi', 'km', 'vi', 'zh'] as const)('%s', (code) => {
  const { lacking, extra, asInEnglish, fixed, withoutScript, replaced } = exceptions[code]
  const fixedTexts: Table = { ...Object.fromEntries(asInEnglish.map((key) => [key, english[key]!])), ...fixed }
  const table = { ...readTable(code), ...readTable(`own/${code}`) }
  const translated = Object.fromEntries(Object.entries(table).filter(([key]) => !(key in fixedTexts)))

  test('has the keys of the product, except those that are known to be missing', () => {
    const allowedGaps = new Set([...exceptions.lackingInAll, ...lacking])
    const expectedKeys = [...Object.keys(productTexts).filter((key) => !allowedGaps.has(key)), ...extra]
    expect(Object.keys(readTable(code)).sort()).toEqual(expectedKeys.sort())
  })

  // Our own table may also contain translations that are missing in the product's table.
  test('has each of our own texts', () => {
    const ownTranslations = readTable(`own/${code}`)
    expect(
      findKeys(ownTexts, (_, key) => !ownTranslations[key]),
      'to be translated',
    ).toEqual([])
    expect(
      findKeys(ownTranslations, (_, key) => !(key in english)),
      'unknown',
    ).toEqual([])
  })

  test('has each text that a screen shows', () => {
    const missing = findKeys(productTexts, (_, key) => keysUsedInCode.has(key) && !(key in table))
    expect(missing, `to be added to own/${code}.json`).toEqual([])
  })

  test('keeps the fixed texts, and uses its own script for the others', () => {
    expect(table).toMatchObject(fixedTexts)
    expect(findKeys(translated, (text) => !SCRIPTS[code].test(text)).sort()).toEqual([...withoutScript].sort())
    expect(findKeys(translated, (text) => text !== text.normalize('NFC') || MARKUP.test(text))).toEqual([])
  })

  test('uses the words of its glossary', () => {
    const wrongWordings = findKeys(readTable(`own/${code}`), (text) => text.match(replaced))
    expect(wrongWordings, `to be worded as in glossary.${code}.md`).toEqual([])
  })

  test('keeps the placeholders, and the blanks where texts are joined', () => {
    const getJoints = (text: string) => String(text.match(/^ | $|\{\w+\}|&#10;/g)?.sort())
    expect(findKeys(translated, (text, key) => key in english && getJoints(text) !== getJoints(english[key]!))).toEqual(
      [],
    )
  })
})

test('Chinese ends its questions and exclamations with full-width marks', () => {
  const fullWidthMarks: Table = { '!': '！', '?': '？' }
  const isWrong = (text: string, key: string) => {
    const mark = fullWidthMarks[String(english[key]).trim().slice(-1)]
    return mark && SCRIPTS.zh.test(text) && !text.trim().endsWith(mark)
  }
  expect(findKeys({ ...readTable('zh'), ...readTable('own/zh') }, isWrong)).toEqual([])
})
