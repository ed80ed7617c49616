// Amounts in English words for bills and receipts, grouped in lakh and crore. Each result begins with a blank.

const WORDS_BELOW_TWENTY = [
  '',
  ...'One Two Three Four Five Six Seven Eight Nine Ten'.split(' '),
  ...'Eleven Twelve Thirteen Fourteen Fifteen Sixteen Seventeen Eighteen Nineteen'.split(' '),
]
const WORDS_FOR_TENS = 'Twenty Thirty Forty Fifty Sixty Seventy Eighty Ninety'.split(' ')
const LARGE_NUMBERS = [
  [10_000_000, 'Crore'],
  [100_000, 'Lakh'],
  [1000, 'Thousand'],
  [100, 'Hundred'],
] as const

type Amount = number | string

function wholeNumberToWords(number: number): string {
  const [size, name] = LARGE_NUMBERS.find(([size]) => number >= size) ?? []
  if (size) return `${wholeNumberToWords(Math.floor(number / size))} ${name}${wholeNumberToWords(number % size)}`
  if (number >= 20) return ` ${WORDS_FOR_TENS[Math.floor(number / 10) - 2]}${wholeNumberToWords(number % 10)}`
  return number ? ` ${WORDS_BELOW_TWENTY[number]}` : ''
}

/** Rounds to six decimals, because JavaScript may calculate 0.28999… in place of 0.29, or 12.99999… in place of 13. */
const formatWithoutSign = (amount: Amount) =>
  Number.isFinite(Number(amount)) ? Math.abs(Number(amount)).toFixed(6) : '0.000000'

/** The whole part in words, without its sign. Empty for 0 and for anything that is not a number. */
export const integerToWord = (amount: Amount) => wholeNumberToWords(Math.floor(Number(formatWithoutSign(amount))))

/** The first two decimals. Further decimals are cut off, so the exported functions expect rounded amounts. */
const getPaise = (amount: Amount) => Number(formatWithoutSign(amount).slice(-6, -4))

/** " Twelve, and Fifty Paise" */
export function numberToWord(amount: Amount): string {
  const paise = getPaise(amount)
  return integerToWord(amount) + (paise ? `, and${wholeNumberToWords(paise)} Paise` : '')
}

/** " And Fifty Paise", for use after the result of `changeNumToWords`. */
export function getPaiseToWords(amount: Amount): string {
  const paise = getPaise(amount)
  return paise ? ` And${wholeNumberToWords(paise)} Paise` : ''
}

export { integerToWord as changeNumToWords }
