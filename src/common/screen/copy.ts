/** A deep copy of a record, as it would travel to a service. `structuredClone` refuses reactive objects. */
export function copy<T>(record: T): T {
  return record === undefined ? record : JSON.parse(JSON.stringify(record))
}
