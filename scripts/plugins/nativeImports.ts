import type { Plugin } from 'vite'

/**
 * Uses the browser's own `import()`, without Vite's helper that preloads dependencies and styles. The sign-in page has
 * only a few lazy chunks without styles, and the helper would be a tenth of its script.
 */
export function useNativeImports(): Plugin {
  return {
    name: 'native-imports',
    config: () => ({ build: { modulePreload: false } }),
    transform(code, id) {
      if (id !== '\0vite/preload-helper.js') return
      // The original body of the helper becomes an unused constant, which the bundler removes.
      return code.replace('export const __vitePreload =', '$& (load) => load(); const unused =')
    },
  }
}
