// How the sign-up pages, which are served apart from this package, show values.
import { toDate } from '@/common/format/dates'

export { breakAtComma, toSentence } from '@/common/format/wording'

export const version = '0.1'

export const interpolate = (text: unknown) => String(text).replaceAll('%VERSION%', version)

/** A local "YYYY-MM-DD HH:mm:ss" in UTC; undefined for what is no date. */
export const dateToISO = (text?: string | null) => toDate(text)?.toISOString()

export const appVersion = (place: HTMLElement) => void (place.textContent = version)
