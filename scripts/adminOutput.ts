// How the administration app is cut into files. e2e/weight.test.ts holds the outcome to its budgets.
import { normalizePath, type Rolldown } from 'vite'

/**
 * What nearly every screen needs travels in one file with the frame, together with all that it imports.
 * Left alone, each would be a small file of its own, and a browser asks for only six at a time.
 */
const WITH_THE_FRAME = [
  'src/admin/app.ts',
  'src/admin/shell/Screen.ts',
  'src/common/format/calendarDays.ts',
  'src/common/ui/dialogs/details.ts',
  'src/common/ui/lists/PagedList.vue',
  'src/common/ui/lists/Pages.ts',
  'src/common/ui/lists/Table.ts',
  'icons/plus.mjs',
]

/** A second such file, which only screens with a search or a form load. */
const INPUTS = ['src/common/ui/search/SearchPanel.vue']

const oneOf = (ends: string[]) => (module: string) => ends.some((end) => normalizePath(module).endsWith(end))

export const ADMIN_OUTPUT: Rolldown.OutputOptions = {
  // The page lists some hundreds of files; their modules' names would cost it two kilobytes.
  chunkFileNames: 'assets/[hash].js',
  codeSplitting: {
    groups: [
      // What `main.ts` imports stays apart, since it runs while the frame still arrives.
      { name: 'main', tags: ['$initial'], priority: 2 },
      { name: 'frame', test: oneOf(WITH_THE_FRAME), priority: 1 },
      { name: 'inputs', test: oneOf(INPUTS) },
    ],
  },
}
