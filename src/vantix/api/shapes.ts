// Steps that give a call's record another shape.

const keep = (record: object, test: (key: string, value: unknown) => unknown) =>
  Object.fromEntries(Object.entries(record).filter(([key, value]) => test(key, value)))

/** Keeps only these keys: for calls that are handed a whole record, or whose path has used some of its values. */
export const only =
  (...keys: string[]) =>
  (record: object) =>
    keep(record, (key) => keys.includes(key))

export const createFieldRemover =
  (...keys: string[]) =>
  (record: object) =>
    keep(record, (key) => !keys.includes(key))

/** Leaves these keys out while they are empty, 0 or false: the services would filter by the empty value. */
export const whenSet =
  (...keys: string[]) =>
  (record: object) =>
    keep(record, (key, value) => value || !keys.includes(key))
