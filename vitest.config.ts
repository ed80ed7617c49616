import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { ALIASES } from './scripts/paths.ts'

// Away from UTC and from whole hours, so that a mix-up of local and server time shows.
process.env.TZ = 'Asia/Kolkata'

export default defineConfig({
  plugins: [vue()],
  resolve: { alias: ALIASES },
  test: {
    // A worker keeps every page that it has made, so it is replaced at this size. Only the root's value is read.
    vmMemoryLimit: '400MB',
    // These limits end what hangs. On a loaded machine everything takes many times as long as usual.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,demo,scripts}/**/*.test.ts'],
          environment: 'happy-dom',
          // Each file still gets a page of its own, at a third of the time that a new thread takes.
          pool: 'vmThreads',
          setupFiles: ['src/common/testing/setup.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          testTimeout: 300_000,
        },
      },
    ],
  },
})
