import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { TABLES } from './paths.ts'

export type Table = Record<string, string | string[]>

/** Reads a text table by its name below the tables' folder: "en", "own/hi". */
export const readTable = (name: string) => JSON.parse(readFileSync(join(TABLES, `${name}.json`), 'utf8')) as Table

export const englishTexts = (): Table => ({ ...readTable('en'), ...readTable('own/en') })
