// Numbers arrive as numbers or as texts, at times with a unit behind them.

type Value = number | string | null | undefined

/** The whole part. */
export const num = (value: Value) => parseInt(String(value), 10)

export const stringToFloat = (value: Value) => parseFloat(String(value))

/** Without its sign; 0 for nothing. */
export const positive = (value: Value) => Math.abs(Number(value || 0))

export const returnEvenOrder = (value: Value) => num(value) % 2 === 0
