/** A deep copy of a record. It is made through JSON, because `structuredClone` refuses reactive objects. */
export function deepCopy<T>(record: T): T {
  return record === undefined ? record : JSON.parse(JSON.stringify(record))
}
