/** Texts that only look like a formula: a signed number, a phone number, or dashes for a missing value. */
const NOT_A_FORMULA = /^([+-]?[\d,]*\.?\d+%?|\+\d[\d ]*|-+)$/

/** Whether a spreadsheet would run this text as a formula. A negative amount is not a formula. */
export const isFormula = (text: string) => /^\s*[=+\-@]/.test(text) && !NOT_A_FORMULA.test(text.trim())

/** The apostrophe makes a spreadsheet treat the value as text. */
export const escapeFormula = (text: string) => (isFormula(text) ? `'${text}` : text)
