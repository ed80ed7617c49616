import type { Plugin } from 'vite'

/**
 * Puts the styles of each chunk into its script, because a separate request would cost more than these few styles. They
 * don't come too late, since an app draws nothing before its code runs. Style sheets that a page links to stay files.
 */
export function inlineStyles(): Plugin {
  return {
    name: 'inline-styles',
    apply: 'build',
    enforce: 'post',
    generateBundle(_, bundle) {
      const getAssetText = (name: string) => (bundle[name]?.type === 'asset' ? String(bundle[name].source) : '')
      const pageMarkup = Object.keys(bundle)
        .filter((name) => name.endsWith('.html'))
        .map(getAssetText)
        .join()
      const inlinedSheets = new Set<string>()

      for (const chunk of Object.values(bundle).filter((file) => file.type === 'chunk')) {
        const styleSheets = chunk.viteMetadata?.importedCss
        for (const name of styleSheets ?? []) {
          const css = getAssetText(name)
          // A sheet with a `url()` stays a file, because such addresses are relative to it, except for `data:` URLs.
          if (pageMarkup.includes(name) || /url\((?!["']?data:)/.test(css)) continue
          chunk.code = `document.head.appendChild(document.createElement("style")).textContent=${JSON.stringify(css)};${chunk.code}`
          styleSheets?.delete(name)
          inlinedSheets.add(name)
        }
      }
      for (const name of inlinedSheets) delete bundle[name]
    },
  }
}
