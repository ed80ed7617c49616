import type { Plugin } from 'vite'
import { insertIncludes } from '../includes.ts'

/** Lets the HTML pages share pieces of markup. */
export function includeMarkup(): Plugin {
  return {
    name: 'include-markup',
    transformIndexHtml: { order: 'pre', handler: (html, { filename }) => insertIncludes(html, filename) },
  }
}
