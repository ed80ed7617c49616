import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Report } from '@/common/screen/Controller'

/** How the writes of these screens are judged and told. */
export const saying = (success?: string): Report<unknown> => ({
  isAccepted: isNoError,
  successText: success,
  fallbackText: LANG.GETTING_SOME_PROBLEM_TRY_AGAIN,
})
