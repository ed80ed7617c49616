/** A label and its text, as `Facts` shows them. */
export type Fact = readonly [label: string, text: string | number | null | undefined]

export const isKnown = ([, text]: Fact) => text != null && text !== ''
