/** A signed figure, a phone number such as "+91 98000 00002", or the dashes that stand for nothing. */
const NOT_A_FORMULA = /^([+-]?[\d,]*\.?\d+%?|\+\d[\d ]*|-+)$/

/** A spreadsheet would run this text instead of showing it. A negative amount is no formula. */
export const isFormula = (text: string) => /^\s*[=+\-@]/.test(text) && !NOT_A_FORMULA.test(text.trim())

/** The apostrophe tells a spreadsheet that a text follows. */
export const escapeFormula = (text: string) => (isFormula(text) ? `'${text}` : text)
