export type Fact = readonly [label: string, text: string | number | null | undefined]

export const hasValue = ([, text]: Fact) => text != null && text !== ''

/** Long texts need the full width. So do shorter texts with a long word that can't wrap, such as an e-mail address. */
export const needsWholeLine = (text: string) => text.length > 20 || /\S{17}/.test(text)
