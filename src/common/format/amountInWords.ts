// English with the Indian grouping, as bills and receipts print it. Every word comes with one blank before it.

const SMALL = [
  '',
  ...'One Two Three Four Five Six Seven Eight Nine Ten'.split(' '),
  ...'Eleven Twelve Thirteen Fourteen Fifteen Sixteen Seventeen Eighteen Nineteen'.split(' '),
]
const TENS = 'Twenty Thirty Forty Fifty Sixty Seventy Eighty Ninety'.split(' ')
const GROUPS = [
  [10_000_000, 'Crore'],
  [100_000, 'Lakh'],
  [1000, 'Thousand'],
  [100, 'Hundred'],
] as const

type Amount = number | string

function words(whole: number): string {
  const [size, name] = GROUPS.find(([size]) => whole >= size) ?? []
  if (size) return `${words(Math.floor(whole / size))} ${name}${words(whole % size)}`
  if (whole >= 20) return ` ${TENS[Math.floor(whole / 10) - 2]}${words(whole % 10)}`
  return whole ? ` ${SMALL[whole]}` : ''
}

/** To six decimals, so that 0.29 does not count as 0.28999… nor a sum of 12.99999… as twelve. */
const unsigned = (amount: Amount) =>
  Number.isFinite(Number(amount)) ? Math.abs(Number(amount)).toFixed(6) : '0.000000'

/** The whole part, without its sign. Empty for 0 and for what is no number. */
export const integerToWord = (amount: Amount) => words(Math.floor(Number(unsigned(amount))))

/** Further decimals are cut, as bills cut them. */
const paiseOf = (amount: Amount) => Number(unsigned(amount).slice(-6, -4))

/** " Twelve, and Fifty Paise" */
export function numberToWord(amount: Amount): string {
  const paise = paiseOf(amount)
  return integerToWord(amount) + (paise ? `, and${words(paise)} Paise` : '')
}

/** " And Fifty Paise", to follow `changeNumToWords`. */
export function getPaiseToWords(amount: Amount): string {
  const paise = paiseOf(amount)
  return paise ? ` And${words(paise)} Paise` : ''
}

export { integerToWord as changeNumToWords }
