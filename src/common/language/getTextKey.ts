/**
 * Derives a text's key from the English text. If a text has this key, the build passes only the English text to
 * `translate`.
 */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
