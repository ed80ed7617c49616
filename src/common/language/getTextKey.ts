/** Returns the usual key of an English text. If a text has a different key, the build stores that key with the text. */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
