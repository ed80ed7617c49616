/** Most texts have their English wording in capitals as their key. The build omits such keys from the code. */
export const getTextKey = (english: unknown) => String(english).toUpperCase().replace(/\W+/g, '_')
