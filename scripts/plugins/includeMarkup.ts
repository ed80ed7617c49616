import type { Plugin } from 'vite'
import { withIncludes } from '../includes.ts'

/** Lets plain pages share markup. */
export function includeMarkup(): Plugin {
  return {
    name: 'include-markup',
    transformIndexHtml: { order: 'pre', handler: (html, { filename }) => withIncludes(html, filename) },
  }
}
