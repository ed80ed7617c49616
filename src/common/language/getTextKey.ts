/**
 * Returns the default key of an English text. The build passes a key to `translate` only if it differs from this one.
 */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
