import { parseJsonObject } from '../format/decoded'

/** A copy of a record with the named JSON texts decoded. One that can't be read stays, to be sent back as it came. */
export function parseJsonFields<Row extends object>(sent: object, fields: readonly (keyof Row & string)[]): Row {
  const row: Record<string, unknown> = { ...sent }
  for (const field of fields) if (row[field]) row[field] = parseJsonObject(row[field]) ?? row[field]
  return row as Row
}

/** The reverse, for a request's body. */
export function stringifyJsonFields<Row extends object>(row: Row, fields: readonly (keyof Row & string)[]) {
  const body = { ...row } as Record<string, unknown>
  for (const field of fields) if (row[field] && typeof row[field] === 'object') body[field] = JSON.stringify(row[field])
  return body
}

/**
 * For the change of a stored record. JSON drops undefined, and a service keeps what a body leaves out, so a number or a
 * choice that was emptied on the form goes as null.
 */
export const undefinedToNull = (row: object) =>
  Object.fromEntries(Object.entries(row).map(([field, value]) => [field, value ?? null]))
