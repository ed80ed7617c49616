import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const INCLUDE = /^( *)<!-- include (\S+) -->$/gm

/** A line `<!-- include ./piece.html -->` in the markup of `file` becomes that piece, which may include others. */
export const withIncludes = (markup: string, file: string): string =>
  markup.replace(INCLUDE, (_, indent: string, piece: string) =>
    readMarkup(join(dirname(file), piece))
      .trimEnd()
      .replace(/^(?=.)/gm, indent),
  )

export const readMarkup = (file: string) => withIncludes(readFileSync(file, 'utf8'), file)
