import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const INCLUDE_COMMENT = /^( *)<!-- include (\S+) -->$/gm

/**
 * Replaces each line `<!-- include ./piece.html -->` by the content of that file. The path is relative to `file`. An
 * included file may include others.
 */
export const insertIncludes = (markup: string, file: string): string =>
  markup.replace(INCLUDE_COMMENT, (_, indent: string, includedFile: string) =>
    readMarkup(join(dirname(file), includedFile))
      .trimEnd()
      .replace(/^(?=.)/gm, indent),
  )

export const readMarkup = (file: string) => insertIncludes(readFileSync(file, 'utf8'), file)
