import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { ALIASES, getRepoPath } from './scripts/paths.ts'
import { inlineStyles } from './scripts/plugins/inlineStyles.ts'
import { includeMarkup } from './scripts/plugins/includeMarkup.ts'
import { preloadApp } from './scripts/plugins/preloadApp.ts'
import { preloadScreens } from './scripts/plugins/preloadScreens.ts'
import { servePublished } from './scripts/plugins/servePublished.ts'
import { startNotice } from './scripts/plugins/startNotice.ts'
import { inlineTexts } from './scripts/plugins/inlineTexts.ts'

/** Settings for the dev server and for all builds. scripts/buildPages.ts lists which pages are built together. */
export default defineConfig({
  root: getRepoPath('src'),
  cacheDir: getRepoPath('node_modules/.vite'),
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
    inlineStyles(),
  ],
  build: { modulePreload: { polyfill: false }, reportCompressedSize: false },
})
