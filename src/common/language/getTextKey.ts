/** The key of most texts is their English wording in capitals. The build omits these keys from the code. */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
