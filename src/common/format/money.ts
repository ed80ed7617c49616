/** Amounts arrive as numbers or as texts, and at times not at all. */
export type Amount = number | string | null | undefined

/** 0 for nothing, and for a text that is no number. */
export function parseAmount(value: Amount): number {
  const number = Number(typeof value === 'string' ? value.replaceAll(',', '') : value)
  return Number.isFinite(number) ? number || 0 : 0
}

const MILLIONTHS = 1e6

/**
 * Adds whole millionths, so that 0.1 + 0.2 is 0.3: exact below nine billion. Differences and comparisons go through it
 * too: `sum([due, -amount(paid)]) > 0`.
 */
export const sumAmounts = (values: readonly Amount[]): number =>
  values.reduce<number>((total, value) => total + Math.round(parseAmount(value) * MILLIONTHS), 0) / MILLIONTHS

/** Halves go away from zero, also those that a binary number holds as a hair less, such as 1.005. */
export function roundAmount(value: Amount, decimals = 2): number {
  const scale = 10 ** decimals
  const scaled = Number((parseAmount(value) * scale).toPrecision(15))
  return (Math.sign(scaled) * Math.round(Math.abs(scaled))) / scale || 0
}

export interface MoneyFormat {
  decimals?: number
  /** False leaves out the commas, for a file or an input. */
  grouped?: boolean
  symbol?: string
}

/** "1,234.50"; with a symbol "-₹1,234.50". */
export function formatMoney(value: Amount, { decimals = 2, grouped = true, symbol = '' }: MoneyFormat = {}): string {
  const rounded = roundAmount(value, decimals)
  const digits = Math.abs(rounded).toFixed(decimals)
  const shown = grouped ? digits.replace(/^\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ',')) : digits
  return `${rounded < 0 ? '-' : ''}${symbol}${shown}`
}
