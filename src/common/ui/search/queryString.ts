import { getYM } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { normalizePhone } from '@/common/format/plainPhone'
import { LANG } from '@/common/language/texts'

type Input = string | number | boolean | Date | readonly (string | number)[] | null | undefined

const NEEDED: Record<string, number> = { Date: 2, ChequeBounce: 2, Dates: 4 }

const isEmpty = (input: Input) => String(input ?? '') === ''

/** What is no date, such as the text that a "Dates" search begins with, stays as it is. */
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

/** A search's inputs as the end of its path, or why they will not do. */
export function queryString(
  searchBy: string,
  inputs: readonly Input[],
): { query: string; message?: undefined } | { query?: undefined; message: string } {
  if (inputs.length < (NEEDED[searchBy] ?? 1) || isEmpty(inputs[0])) return { message: LANG.ENTER_VALID_INPUTS }
  const encoded = getPathSegments(searchBy, inputs).map((segment) => encodeURIComponent(String(segment ?? '')))
  // A browser reads "." and ".." as steps through the path, however they are encoded.
  if (encoded.some((segment) => segment === '.' || segment === '..')) return { message: LANG.ENTER_VALID_INPUTS }
  return { query: `/${encoded.join('/')}` }
}
