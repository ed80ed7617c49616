import type { Plugin } from 'vite'

/**
 * Leaves `import()` to the browser. Vite's helper, which fetches a chunk's neighbours and styles ahead, would be a
 * tenth of the sign-in page's script, whose few lazy chunks have no styles.
 */
export function plainImports(): Plugin {
  return {
    name: 'plain-imports',
    config: () => ({ build: { modulePreload: false } }),
    transform(code, id) {
      if (id !== '\0vite/preload-helper.js') return
      // The helper's own body becomes an unused constant, which the bundler drops.
      return code.replace('export const __vitePreload =', '$& (load) => load(); const unused =')
    },
  }
}
