/** A number with a sign, a phone number such as "+91 98000 00002", or dashes in place of a missing value. */
const NOT_A_FORMULA = /^([+-]?[\d,]*\.?\d+%?|\+\d[\d ]*|-+)$/

/** Whether a spreadsheet would run this text as a formula. A negative amount is not a formula. */
export const isFormula = (text: string) => /^\s*[=+\-@]/.test(text) && !NOT_A_FORMULA.test(text.trim())

/** The apostrophe makes a spreadsheet treat the value as text. */
export const escapeFormula = (text: string) => (isFormula(text) ? `'${text}` : text)
