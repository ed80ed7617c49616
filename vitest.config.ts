import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { ALIASES } from './scripts/paths.ts'

// This time zone differs from UTC by 5:30 hours, so that tests fail if the code mixes up local time and server time.
process.env.TZ = 'Asia/Kolkata'

export default defineConfig({
  plugins: [vue()],
  resolve: { alias: ALIASES },
  test: {
    // A worker is replaced when it needs more memory than this, because it never frees the pages of finished test
    // files. Vitest reads this value only here, not in the projects below.
    vmMemoryLimit: '400MB',
    // These limits only stop tests that hang. They are high, because everything is much slower on a busy machine.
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
          // Each test file has its own page, in a third of the time that a new thread would take.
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
