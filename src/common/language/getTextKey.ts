/**
 * Returns the usual key of an English text. The build leaves such keys out of the calls of `translate`, which then uses
 * this function.
 */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
