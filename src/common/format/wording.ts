// Stored names and texts, as they are shown. A missing text gives an empty one. Stored formats call every export by its
// name, also those that nothing else uses: see `markup/filters.ts`.

type Text = string | null | undefined

export const titlecase = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

export const breakWord = (text: Text) => (text ? text.split('_') : [])

/** "bill_amount" as "Bill Amount ", with the blank at its end. */
export const toSentence = (text: Text) =>
  breakWord(text).reduce((sentence, word) => `${sentence}${titlecase(word)} `, '')

export const toCapitalize = (text: Text) => toSentence(text?.toLowerCase())

/** "flat_no" as "flatNo". */
export const toCamel = (key: string) =>
  breakWord(key).reduce((camel, word, at) => camel + (at ? titlecase(word) : word), '')

/** A line for each piece. `markup/draw` shows this character as a line break. */
export const breakAtComma = (text: Text) => (text ?? '').replaceAll(',', '\u2028')

export const breakless = (text: Text) => (text ?? '').replaceAll('<br>', ' ')

/** For showing as text. It does not make markup safe; `SafeMarkup` does. */
export function htmlToPlaintext(markup: Text): string {
  const text = (markup ?? '').replace(/&nbsp;/gi, '')
  // Beyond the last ">" no tag ends, and looking for one behind each "<" could take minutes.
  const end = text.lastIndexOf('>') + 1
  return text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end)
}

/** What stands between the first "/" and the next. */
export const removeBackSlash = (text: Text) => text?.split('/')[1] ?? ''

export const removeString = (text: Text) => (text ?? '').replace('(Group)', ' ')

export const slicePreString = (value: Text | number) => String(value || '').slice(4)

export const convertTenantLabel = (text: Text) => (text ?? '').replace('Alt', 'Tenant')

export const startsWith = (texts: readonly string[], prefix: string) => texts.filter((text) => text.startsWith(prefix))
