import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { SendOptions } from '@/common/screen/Controller'

export const createSendOptions = (successText?: string): SendOptions<unknown> => ({
  isAccepted: hasNoError,
  successText,
  fallbackText: LANG.GETTING_SOME_PROBLEM_TRY_AGAIN,
})
