import type { Plugin } from 'vite'

/**
 * Puts each chunk's styles into that chunk. A view's own styles weigh less than the request that would fetch them,
 * and an app draws nothing before its code runs. Style sheets that a page links to stay files.
 */
export function foldStyles(): Plugin {
  return {
    name: 'fold-styles',
    apply: 'build',
    enforce: 'post',
    generateBundle(_, bundle) {
      const textOf = (name: string) => (bundle[name]?.type === 'asset' ? String(bundle[name].source) : '')
      const pages = Object.keys(bundle)
        .filter((name) => name.endsWith('.html'))
        .map(textOf)
        .join()
      const folded = new Set<string>()

      for (const chunk of Object.values(bundle).filter((file) => file.type === 'chunk')) {
        const sheets = chunk.viteMetadata?.importedCss
        for (const name of sheets ?? []) {
          const css = textOf(name)
          // An address in a sheet is relative to that sheet, unless it holds its data itself.
          if (pages.includes(name) || /url\((?!["']?data:)/.test(css)) continue
          chunk.code = `document.head.appendChild(document.createElement("style")).textContent=${JSON.stringify(css)};${chunk.code}`
          sheets?.delete(name)
          folded.add(name)
        }
      }
      for (const name of folded) delete bundle[name]
    },
  }
}
