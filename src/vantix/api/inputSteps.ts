// Functions that choose which of the caller's values a request sends, as in `get('v3/mc', pickFields('uuid'))`.

const filterEntries = (record: object, test: (key: string, value: unknown) => unknown) =>
  Object.fromEntries(Object.entries(record).filter(([key, value]) => test(key, value)))

/** Keeps only these fields, so that the request doesn't contain a whole record or repeat values from its path. */
export const pickFields =
  (...keys: string[]) =>
  (record: object) =>
    filterEntries(record, (key) => keys.includes(key))

export const omitFields =
  (...keys: string[]) =>
  (record: object) =>
    filterEntries(record, (key) => !keys.includes(key))

/** Omits each named field that is empty, 0 or false. Otherwise the services would search for the empty value. */
export const omitIfEmpty =
  (...keys: string[]) =>
  (record: object) =>
    filterEntries(record, (key, value) => value || !keys.includes(key))
