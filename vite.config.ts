import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { ALIASES, inRepo } from './scripts/paths.ts'
import { foldStyles } from './scripts/plugins/foldStyles.ts'
import { includeMarkup } from './scripts/plugins/includeMarkup.ts'
import { preloadApp } from './scripts/plugins/preloadApp.ts'
import { preloadScreens } from './scripts/plugins/preloadScreens.ts'
import { servePublished } from './scripts/plugins/servePublished.ts'
import { startNotice } from './scripts/plugins/startNotice.ts'
import { inlineTexts } from './scripts/plugins/texts.ts'

/** What the dev server and the builds share. Which pages are built together is in scripts/build.ts. */
export default defineConfig({
  root: inRepo('src'),
  cacheDir: inRepo('node_modules/.vite'),
  base: './',
  appType: 'mpa',
  resolve: { alias: ALIASES },
  plugins: [
    vue({ features: { optionsAPI: false } }),
    includeMarkup(),
    inlineTexts(),
    servePublished(),
    preloadApp(),
    preloadScreens(),
    startNotice(),
    foldStyles(),
  ],
  build: { modulePreload: { polyfill: false }, reportCompressedSize: false },
})
