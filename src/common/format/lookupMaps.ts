// Converts lists of records to maps, and searches them by a field. A missing list counts as empty.
import { parseJsonObject } from './parseJson'
import { formatDate, type DateValue } from './dates'

type List<Row> = readonly Row[] | null | undefined

function createTextMap<Row>(list: List<Row>, keyField: keyof Row, valueField: keyof Row): Record<string, string> {
  return Object.fromEntries((list ?? []).map((row) => [row[keyField], String(row[valueField] ?? '')]))
}

export const arrayToJson = (list: List<{ id: unknown; name: unknown }>) => createTextMap(list, 'id', 'name')

export const arrayToJsonByCode = (list: List<{ code: unknown; name: unknown }>) => createTextMap(list, 'code', 'name')

export const arrayToJsonByAttr = <Row extends { id: unknown }>(list: List<Row>, attr: keyof Row) =>
  createTextMap(list, 'id', attr)

export function createMap<Row>(list: List<Row>, key: keyof Row): Record<string, Row> {
  return Object.fromEntries((list ?? []).map((row) => [row[key], row]))
}

/** Parses a field that contains JSON text in each record of the list. It changes the records themselves. */
export function jsonDecodeByAttr<Row>(list: Row[], attr: keyof Row): Row[] {
  for (const row of list) {
    const text = row[attr]
    if (text) row[attr] = (parseJsonObject(text) as Row[keyof Row] | undefined) ?? text
  }
  return list
}

/** One field of every record, joined by commas. */
export function getValuesByKeyFromArray<Row>(list: List<Row>, key: keyof Row, kind?: 'date'): string {
  return (list ?? []).map((row) => (kind === 'date' ? formatDate(row[key] as DateValue) : row[key])).join(',')
}

/** Compares ids as text, because the services send the same id as a number or as text. */
export const isSameId = (first: unknown, second: unknown) => String(first) === String(second)

export const findIndexById = (list: readonly { id: unknown }[], id: unknown) =>
  list.findLastIndex((row) => isSameId(row.id, id))

export const arrayOfObjectByKeyValue = <Row>(list: List<Row>, key: keyof Row, value: unknown) =>
  (list ?? []).filter((row) => isSameId(row[key], value))

export const objectByKeyValue = <Row>(list: List<Row>, key: keyof Row, value: unknown) =>
  arrayOfObjectByKeyValue(list, key, value).at(-1) ?? null

/** The sum of a field over all records. The decimals of each value are cut off first. */
export const sumOfValue = <Row>(list: List<Row>, key: keyof Row) =>
  (list ?? []).reduce((sum, row) => sum + (parseInt(String(row[key])) || 0), 0)

export function createServerObj<Row, Key extends keyof Row>(attrs: readonly Key[], record: Row): Pick<Row, Key> {
  return Object.fromEntries(attrs.map((attr) => [attr, record[attr]])) as Pick<Row, Key>
}

/** A copy of the record without the fields that are empty, 0 or false. */
export const removeEmptyFields = <T extends object>(record: T) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>
