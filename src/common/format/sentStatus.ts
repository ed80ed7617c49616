import { LANG } from '../language/texts'

export const yesNo = (sent: unknown) => (sent ? LANG.ACTIVATION_ALREADY_SENT : LANG.NOT_YET_SENT)

export const trueFalse = (sent: unknown) => (sent ? LANG.SENT : LANG.FAILED)
