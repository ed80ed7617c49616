/** Returns the default key of an English text. The build adds a key to a text only if it differs from this default. */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
