import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'

/** Lets plain pages share markup: `<!-- include ./views.html -->` becomes that file. */
export function includeMarkup(): Plugin {
  return {
    name: 'include-markup',
    transformIndexHtml: {
      order: 'pre',
      handler: (html, { filename }) =>
        html.replace(/<!-- include (\S+) -->/g, (_, file: string) =>
          readFileSync(join(dirname(filename), file), 'utf8'),
        ),
    },
  }
}
