import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { TEXT_TABLES_FOLDER } from './paths.ts'

export type TextTable = Record<string, string | string[]>

/** Reads a text table by its name below the tables' folder: "en", "own/hi". */
export const readTextTable = (name: string) =>
  JSON.parse(readFileSync(join(TEXT_TABLES_FOLDER, `${name}.json`), 'utf8')) as TextTable

export const readEnglishTexts = (): TextTable => ({ ...readTextTable('en'), ...readTextTable('own/en') })
