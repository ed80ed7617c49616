/** A label and its text, as `Facts` shows them. */
export type Fact = readonly [label: string, text: string | number | null | undefined]

export const hasValue = ([, text]: Fact) => text != null && text !== ''

/** It gets a whole line. A word that cannot wrap, such as an e-mail address, outgrows its column sooner. */
export const isLong = (text: string) => text.length > 20 || /\S{17}/.test(text)
