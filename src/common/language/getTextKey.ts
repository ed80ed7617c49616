/** The key of most texts. The build omits such a key, because `translate` can derive it from the English text. */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
