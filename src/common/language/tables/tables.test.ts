// A new English text needs its four translations; exceptions.json lists every key for which something else holds.
import { readdirSync, readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import exceptions from './exceptions.json'

type Table = Record<string, string>

const read = (name: string): Table => JSON.parse(readFileSync(`src/common/language/tables/${name}.json`, 'utf8'))
const keysWhere = (table: Table, isWrong: (text: string, key: string) => unknown) =>
  Object.keys(table).filter((key) => isWrong(table[key]!, key))

const main = read('en')
const own = read('own/en')
const english = { ...main, ...own }

const namedInCode = new Set(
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
  expect(Object.keys(main)).toHaveLength(3755)
  expect(keysWhere(own, (_, key) => key in main)).toEqual([])
  expect(keysWhere(english, (text) => typeof text !== 'string')).toEqual(['PUNCH_MISS_REASONS'])
  expect(keysWhere(english, (text) => !text.length || MARKUP.test(text))).toEqual([])
})

test('the odd keys and texts survive editors that trim and tidy', () => {
  expect(main).toMatchObject({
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
  const given: Table = { ...Object.fromEntries(asInEnglish.map((key) => [key, english[key]!])), ...fixed }
  const table = { ...read(code), ...read(`own/${code}`) }
  const translated = Object.fromEntries(Object.entries(table).filter(([key]) => !(key in given)))

  test("has the product's keys, less those it is known to lack", () => {
    const left = new Set([...exceptions.lackingInAll, ...lacking])
    const wanted = [...Object.keys(main).filter((key) => !left.has(key)), ...extra]
    expect(Object.keys(read(code)).sort()).toEqual(wanted.sort())
  })

  // Our own table may also fill a gap of the product's.
  test('has each of our own texts', () => {
    const ours = read(`own/${code}`)
    expect(
      keysWhere(own, (_, key) => !ours[key]),
      'to be translated',
    ).toEqual([])
    expect(
      keysWhere(ours, (_, key) => !(key in english)),
      'unknown',
    ).toEqual([])
  })

  test('has each text that a screen shows', () => {
    const missing = keysWhere(main, (_, key) => namedInCode.has(key) && !(key in table))
    expect(missing, `to be added to own/${code}.json`).toEqual([])
  })

  test('keeps the given texts and writes the others in its script', () => {
    expect(table).toMatchObject(given)
    expect(keysWhere(translated, (text) => !SCRIPTS[code].test(text)).sort()).toEqual([...withoutScript].sort())
    expect(keysWhere(translated, (text) => text !== text.normalize('NFC') || MARKUP.test(text))).toEqual([])
  })

  test('names things as its glossary does', () => {
    const others = keysWhere(read(`own/${code}`), (text) => text.match(replaced))
    expect(others, `to be worded as in glossary.${code}.md`).toEqual([])
  })

  test('keeps the places for values and the blanks at which a text is joined', () => {
    const joints = (text: string) => String(text.match(/^ | $|\{\w+\}|&#10;/g)?.sort())
    expect(keysWhere(translated, (text, key) => key in english && joints(text) !== joints(english[key]!))).toEqual([])
  })
})

test('Chinese ends its questions and exclamations with full-width marks', () => {
  const marks: Table = { '!': '！', '?': '？' }
  const isWrong = (text: string, key: string) => {
    const mark = marks[String(english[key]).trim().slice(-1)]
    return mark && SCRIPTS.zh.test(text) && !text.trim().endsWith(mark)
  }
  expect(keysWhere({ ...read('zh'), ...read('own/zh') }, isWrong)).toEqual([])
})
