/** Returns the usual key of an English text's translation. The build stores a key with a text only if it differs. */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
