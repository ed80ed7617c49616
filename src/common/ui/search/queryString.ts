import { getYM } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { normalizePhone } from '@/common/format/normalizePhone'
import { LANG } from '@/common/language/texts'

type Input = string | number | boolean | Date | readonly (string | number)[] | null | undefined

const MIN_INPUT_COUNTS: Record<string, number> = { Date: 2, ChequeBounce: 2, Dates: 4 }

const isEmpty = (input: Input) => String(input ?? '') === ''

/** Formats a date as "YYYY-MM-DD". Other values stay unchanged, because a search by date can also contain a text. */
const formatIfDate = (input: Input) =>
  input instanceof Date || /^\d{4}-\d\d-\d\d\b/.test(String(input)) ? formatDate(input as Date, 'YYYY-MM-DD') : input

function getPathSegments(searchBy: string, inputs: readonly Input[]): readonly Input[] {
  const [first, second, third] = inputs
  switch (searchBy) {
    case 'Date':
    case 'ChequeBounce':
    case 'Dates':
      return inputs.map(formatIfDate)
    case 'YearMonth':
    case 'YearMonths':
      return [getYM(first as Date | string, ''), ...(isEmpty(second) ? [] : [second])]
    case 'Common':
      return [first, formatIfDate(second) || 'null', formatIfDate(third) || 'null']
    case 'Phone':
      return [normalizePhone(String(first)) || first]
    default:
      return inputs
  }
}

/** Returns a search's inputs as the last part of the request's path, or a message if they aren't valid. */
export function queryString(
  searchBy: string,
  inputs: readonly Input[],
): { query: string; message?: undefined } | { query?: undefined; message: string } {
  if (inputs.length < (MIN_INPUT_COUNTS[searchBy] ?? 1) || isEmpty(inputs[0]))
    return { message: LANG.ENTER_VALID_INPUTS }
  const encoded = getPathSegments(searchBy, inputs).map((segment) => encodeURIComponent(String(segment ?? '')))
  // Browsers treat the path segments "." and ".." as steps to another address, even if they are encoded.
  if (encoded.some((segment) => segment === '.' || segment === '..')) return { message: LANG.ENTER_VALID_INPUTS }
  return { query: `/${encoded.join('/')}` }
}
