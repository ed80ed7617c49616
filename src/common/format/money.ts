/** Services send amounts as numbers or texts, or leave them out. */
export type Amount = number | string | null | undefined

/** Returns 0 for a missing value and for a text that is not a number. */
export function parseAmount(value: Amount): number {
  const number = Number(typeof value === 'string' ? value.replaceAll(',', '') : value)
  return Number.isFinite(number) ? number || 0 : 0
}

const MILLIONTHS_PER_UNIT = 1e6

/**
 * Converts the values to whole millionths before adding them, so that 0.1 + 0.2 is exactly 0.3. Works for sums below
 * nine billion. Use it for differences and comparisons too: `sumAmounts([due, -parseAmount(paid)]) > 0`.
 */
export const sumAmounts = (values: readonly Amount[]): number =>
  values.reduce<number>((total, value) => total + Math.round(parseAmount(value) * MILLIONTHS_PER_UNIT), 0) /
  MILLIONTHS_PER_UNIT

/**
 * Rounds halves away from zero: 0.125 becomes 0.13, and -0.125 becomes -0.13. This also works for numbers such as
 * 1.005, which JavaScript stores as a slightly smaller number.
 */
export function roundAmount(value: Amount, decimals = 2): number {
  const factor = 10 ** decimals
  const scaledAmount = Number((parseAmount(value) * factor).toPrecision(15))
  return (Math.sign(scaledAmount) * Math.round(Math.abs(scaledAmount))) / factor || 0
}

export interface MoneyFormat {
  decimals?: number
  /** False omits the commas, for a file or an input. */
  grouped?: boolean
  symbol?: string
}

/** "1,234.50"; with a symbol "-₹1,234.50". */
export function formatMoney(value: Amount, { decimals = 2, grouped = true, symbol = '' }: MoneyFormat = {}): string {
  const rounded = roundAmount(value, decimals)
  const digits = Math.abs(rounded).toFixed(decimals)
  const groupedDigits = grouped ? digits.replace(/^\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ',')) : digits
  return `${rounded < 0 ? '-' : ''}${symbol}${groupedDigits}`
}
