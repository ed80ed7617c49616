// Long texts made short enough for a cell or a tile. Stored formats call every export by its name, also those that nothing
// else uses: see `markup/filters.ts`.

type Text = string | null | undefined

const TAIL = ' …'

/** Stored markup may hand in a number, too. */
const tidy = (text: Text, head: string) => (text ? (head + String(text).trim()).replace(/ {2,}/g, ' ') : '')

/** Keeps the first `max` characters; `wordwise`, whole words only. */
export function cut(text: Text, wordwise: boolean, max?: number, head = '', tail = TAIL): string {
  const whole = tidy(text, head)
  if (!max || whole.length <= max) return whole
  const start = whole.slice(0, max)
  return (wordwise ? start.replace(/[.,]? [^ ]*$/, '') : start) + tail
}

/** Keeps the last `max` characters; `wordwise`, whole words only. */
export function revcut(text: Text, wordwise: boolean, max?: number, head = '', tail = TAIL): string {
  const whole = tidy(text, head)
  if (!max || whole.length <= max) return whole
  const end = whole.slice(-max)
  return tail + (wordwise ? end.replace(/^[^ ]* [.,]?/, '') : end)
}

export const takeWordsFromSentence = (text: Text) => (text ?? '').split(' ').slice(0, 2).join(' ')

/** The first two words, capitalised, with a blank before and after. A single word stays as it is. */
export function shortSentence(text: Text): string {
  const words = takeWordsFromSentence(text)
  return words.includes(' ') ? ` ${words.replace(/(^| )./g, (initial) => initial.toUpperCase())} ` : words
}

/** Pieces of at most 50 characters; a line break ends one. */
export const breakSentence = (text: Text): string[] => text?.match(/.{1,50}/g) ?? []
