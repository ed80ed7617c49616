import { parseJsonObject } from '../format/parseJson'

/** Parses the named fields of a record from JSON text. A field that can't be parsed stays as the service sent it. */
export function parseJsonFields<Row extends object>(rawRecord: object, fields: readonly (keyof Row & string)[]): Row {
  const row: Record<string, unknown> = { ...rawRecord }
  for (const field of fields) if (row[field]) row[field] = parseJsonObject(row[field]) ?? row[field]
  return row as Row
}

export function stringifyJsonFields<Row extends object>(row: Row, fields: readonly (keyof Row & string)[]) {
  const requestBody = { ...row } as Record<string, unknown>
  for (const field of fields)
    if (row[field] && typeof row[field] === 'object') requestBody[field] = JSON.stringify(row[field])
  return requestBody
}

/**
 * For updates of stored records. JSON omits undefined fields, and the services keep the old value of an omitted field.
 * Therefore, a field that the person emptied must be sent as null.
 */
export const undefinedToNull = (row: object) =>
  Object.fromEntries(Object.entries(row).map(([field, value]) => [field, value ?? null]))
