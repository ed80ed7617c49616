import { LANG } from '../language/texts'

/** Whether a resident was sent the activation. */
export const yesNo = (sent: unknown) => (sent ? LANG.ACTIVATION_ALREADY_SENT : LANG.NOT_YET_SENT)

/** Whether a message went out. */
export const trueFalse = (sent: unknown) => (sent ? LANG.SENT : LANG.FAILED)
