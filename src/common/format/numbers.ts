// Services also send numbers as texts, sometimes with a unit of measure. Stored HTML, such as a bill format, calls
// these functions by name, so don't rename them.

type NumberOrText = number | string | null | undefined

export const num = (value: NumberOrText) => parseInt(String(value), 10)

export const stringToFloat = (value: NumberOrText) => parseFloat(String(value))

export const positive = (value: NumberOrText) => Math.abs(Number(value || 0))

export const returnEvenOrder = (value: NumberOrText) => num(value) % 2 === 0
