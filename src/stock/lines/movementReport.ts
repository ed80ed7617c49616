import { LANG } from '@/common/language/texts'
import { isSavedReply } from '@/vantix/frame/askAndStore'

/** For the `send` of a movement. Without an answer it may be stored all the same, and would move the stock twice. */
export const MOVEMENT_REPORT = { isAccepted: isSavedReply, lostResponseText: LANG.MAY_BE_STORED }

/** For one that an order, an issue or another item counts too: that follows only once the answer is there. */
export const COUNTED_REPORT = { ...MOVEMENT_REPORT, lostResponseText: `${LANG.MAY_BE_STORED} ${LANG.NOT_COUNTED_YET}` }
