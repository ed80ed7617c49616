// Formats values for the sign-up pages. These pages are deployed separately and are not part of this package.
import { toDate } from '@/common/format/dates'

export { breakAtComma, toSentence } from '@/common/format/wording'

export const version = '0.1'

export const interpolate = (text: unknown) => String(text).replaceAll('%VERSION%', version)

/** Converts a local "YYYY-MM-DD HH:mm:ss" to UTC. Returns undefined if the text is no date. */
export const dateToISO = (text?: string | null) => toDate(text)?.toISOString()

export const appVersion = (place: HTMLElement) => void (place.textContent = version)
