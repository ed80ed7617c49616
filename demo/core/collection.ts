// The handlers of a plain register: rows with ids, which are listed, added, changed, removed and switched.
import { findById, removeRow } from './records'
import {
  getParameters,
  withRecord,
  getRequestedPage,
  pagedReply,
  refusal,
  success,
  type Call,
  type Handler,
  type AnyRecord,
  type Site,
} from './route'
import { nextId } from './sample'

/** A field that must equal what is asked for, or one of several such values; or a test of its own. */
export type Filter<Row> = keyof Row | ((row: Row, value: string, site: Site) => boolean)

interface CrudOptions<Row> {
  /** What messages call a row: "The tax has been added." */
  name?: string
  /** By the name under which a call asks, in its query, body or path. */
  filters?: Record<string, Filter<Row>>
  /** The fields that are kept decoded and travel as JSON text. */
  jsonFields?: readonly (keyof Row)[]
  /** Why a row can't be saved beside the others, if so. */
  getRefusalReason?: (row: Row, others: Row[], site: Site) => string | false | undefined
  /** What the service itself fills in when a row is saved. */
  getComputedFields?: (row: Row, call: Call, site: Site) => Partial<Row>
}

/** The ways in which the services wrap a list. Only "bare" and an envelope for which no page is asked hold all rows. */
export const LIST_FORMATS = {
  bare: (rows: unknown[]) => rows,
  envelope(rows: unknown[], call: Call) {
    const { page, size } = getRequestedPage(call)
    return (page || size) && !('get_all' in getParameters(call)) ? pagedReply(rows, call) : success(rows)
  },
  total(rows: unknown[], call: Call) {
    const { data, metadata } = pagedReply(rows, call)
    const { page_no: current_page, per_page, count: total, total_page: last_page } = metadata
    const before = (current_page - 1) * per_page
    return { data, total, per_page, current_page, last_page, from: before + 1, to: before + data.length }
  },
  numbered(rows: unknown[], call: Call) {
    const { data, metadata } = pagedReply(rows, call, rows.length || 1)
    return { ...data, metadata }
  },
}

/** The filters `from_date` and `to_date`. Callers send days with a time, and without leading zeros. */
export function createPeriodFilters<Row>(getDate: (row: Row) => string): Record<string, Filter<Row>> {
  const toDay = (text: string) => text.split(/[ T]/)[0]!.replace(/\b\d\b/g, '0$&')
  return {
    from_date: (row, from) => toDay(getDate(row)) >= toDay(from),
    to_date: (row, to) => toDay(getDate(row)) <= toDay(to),
  }
}

const NO_FILTER_VALUES: unknown[] = [undefined, null, '', 'null', 'undefined', 'ALL']

/** The rows that fit every filter that the call asks for. */
export function applyFilters<Row>(rows: readonly Row[], filters: Record<string, Filter<Row>>, call: Call, site: Site) {
  const values = getParameters(call)
  return Object.entries(filters).reduce(
    (remainingRows, [name, filter]) => {
      const requestedValues = [values[name]].flat().filter((value) => !NO_FILTER_VALUES.includes(value))
      const matches = typeof filter === 'function' ? filter : (row: Row, value: string) => String(row[filter]) === value
      return requestedValues.length ? remainingRows.filter((row) => requestedValues.some((value) => matches(row, String(value), site))) : remainingRows
    },
    [...rows],
  )
}

/** A row as it travels: the named fields as JSON text. */
export function stringifyFields<Row extends object>(row: Row, fields: readonly (keyof Row)[]): AnyRecord {
  const filledFields = fields.filter((field) => row[field] != null)
  return { ...row, ...Object.fromEntries(filledFields.map((field) => [field, JSON.stringify(row[field])])) }
}

function parseFields({ body }: Call, jsonFields: readonly PropertyKey[]): AnyRecord {
  const fields = Object.entries(body).filter(([name]) => !['id', 'api-token', 'user-id'].includes(name))
  const isJsonText = (name: string, value: unknown) => jsonFields.includes(name) && value && typeof value === 'string'
  return Object.fromEntries(fields.map(([name, value]) => [name, isJsonText(name, value) ? JSON.parse(value) : value]))
}

/** A write finds its row by the `id` in the path, the body or the query. */
export function createCrudHandlers<Row extends { id: number }>(getRows: (site: Site) => Row[], options: CrudOptions<Row> = {}) {
  const { name = 'record', filters = {}, jsonFields = [], getRefusalReason, getComputedFields } = options
  const createWriteReply = (row: Row, action: string) => success(stringifyFields(row, jsonFields), `The ${name} has been ${action}.`)

  const withRow = withRecord(name, (call, site) => findById(getRows(site), getParameters(call).id))

  function saveRow(storedRow: Row | undefined, call: Call, site: Site) {
    const rows = getRows(site)
    const row = { id: nextId(rows), ...storedRow, ...parseFields(call, jsonFields) } as Row
    const others = rows.filter((other) => other !== storedRow)
    const reason = getRefusalReason?.(row, others, site)
    if (reason) return refusal(reason)
    Object.assign(row, getComputedFields?.(row, call, site))
    if (storedRow) Object.assign(storedRow, row)
    else rows.push(row)
    return createWriteReply(row, storedRow ? 'updated' : 'added')
  }

  return {
    list:
      (format: keyof typeof LIST_FORMATS = 'envelope'): Handler =>
      (call, site) => {
        const rows = applyFilters(getRows(site), filters, call, site).map((row) => stringifyFields(row, jsonFields))
        return LIST_FORMATS[format](rows, call)
      },
    get: withRow((row) => success(stringifyFields(row, jsonFields))),
    add: ((call, site) => saveRow(undefined, call, site)) as Handler,
    update: withRow(saveRow),
    remove: withRow((row, _, site) => {
      removeRow(getRows(site), row)
      return createWriteReply(row, 'deleted')
    }),
    /** Turns the row's `active` over. */
    toggle: withRow((row: Row & { active?: unknown }) => {
      row.active = Number(row.active) ? 0 : 1
      return createWriteReply(row, row.active ? 'activated' : 'deactivated')
    }),
  }
}
