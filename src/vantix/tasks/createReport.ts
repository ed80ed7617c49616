import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Report } from '@/common/screen/Controller'

/** For the writes of the task screens. Every reply without an error counts as accepted. */
export const createReport = (successText?: string): Report<unknown> => ({
  isAccepted: isNoError,
  successText,
  fallbackText: LANG.GETTING_SOME_PROBLEM_TRY_AGAIN,
})
