// The handlers of a plain register: rows with ids, which are listed, added, changed, removed and switched.
import { findById, takeOut } from './records'
import {
  given,
  onRecord,
  pageAsked,
  paged,
  refusal,
  success,
  type Call,
  type Handler,
  type Loose,
  type Site,
} from './route'
import { nextId } from './sample'

/** A field that must equal what is asked for, or one of several such values; or a test of its own. */
export type Filter<Row> = keyof Row | ((row: Row, asked: string, site: Site) => boolean)

interface Rules<Row> {
  /** What messages call a row: "The tax has been added." */
  name?: string
  /** By the name under which a call asks, in its query, body or path. */
  filters?: Record<string, Filter<Row>>
  /** The fields that are kept decoded and travel as JSON text. */
  texts?: readonly (keyof Row)[]
  /** Why a row can't be saved beside the others, if so. */
  refuse?: (row: Row, others: Row[], site: Site) => string | false | undefined
  /** What the service itself fills in when a row is saved. */
  complete?: (row: Row, call: Call, site: Site) => Partial<Row>
}

/** The ways in which the services wrap a list. Only "bare" and an envelope for which no page is asked hold all rows. */
export const SHAPES = {
  bare: (rows: unknown[]) => rows,
  envelope(rows: unknown[], call: Call) {
    const { page, size } = pageAsked(call)
    return (page || size) && !('get_all' in given(call)) ? paged(rows, call) : success(rows)
  },
  total(rows: unknown[], call: Call) {
    const { data, metadata } = paged(rows, call)
    const { page_no: current_page, per_page, count: total, total_page: last_page } = metadata
    const before = (current_page - 1) * per_page
    return { data, total, per_page, current_page, last_page, from: before + 1, to: before + data.length }
  },
  numbered(rows: unknown[], call: Call) {
    const { data, metadata } = paged(rows, call, rows.length || 1)
    return { ...data, metadata }
  },
}

/** The filters `from_date` and `to_date`. Callers send days with a time, and without leading zeros. */
export function period<Row>(dateOf: (row: Row) => string): Record<string, Filter<Row>> {
  const dayOf = (text: string) => text.split(/[ T]/)[0]!.replace(/\b\d\b/g, '0$&')
  return {
    from_date: (row, from) => dayOf(dateOf(row)) >= dayOf(from),
    to_date: (row, to) => dayOf(dateOf(row)) <= dayOf(to),
  }
}

const NOT_ASKED: unknown[] = [undefined, null, '', 'null', 'undefined', 'ALL']

/** The rows that fit every filter that the call asks for. */
export function filtered<Row>(rows: readonly Row[], filters: Record<string, Filter<Row>>, call: Call, site: Site) {
  const values = given(call)
  return Object.entries(filters).reduce(
    (left, [name, filter]) => {
      const asked = [values[name]].flat().filter((value) => !NOT_ASKED.includes(value))
      const fits = typeof filter === 'function' ? filter : (row: Row, value: string) => String(row[filter]) === value
      return asked.length ? left.filter((row) => asked.some((value) => fits(row, String(value), site))) : left
    },
    [...rows],
  )
}

/** A row as it travels: the named fields as JSON text. */
export function withTexts<Row extends object>(row: Row, texts: readonly (keyof Row)[]): Loose {
  const filled = texts.filter((field) => row[field] != null)
  return { ...row, ...Object.fromEntries(filled.map((field) => [field, JSON.stringify(row[field])])) }
}

function fieldsOf({ body }: Call, texts: readonly PropertyKey[]): Loose {
  const fields = Object.entries(body).filter(([name]) => !['id', 'api-token', 'user-id'].includes(name))
  const isText = (name: string, value: unknown) => texts.includes(name) && value && typeof value === 'string'
  return Object.fromEntries(fields.map(([name, value]) => [name, isText(name, value) ? JSON.parse(value) : value]))
}

/** A write finds its row by the `id` in the path, the body or the query. */
export function collection<Row extends { id: number }>(of: (site: Site) => Row[], rules: Rules<Row> = {}) {
  const { name = 'record', filters = {}, texts = [], refuse, complete } = rules
  const done = (row: Row, what: string) => success(withTexts(row, texts), `The ${name} has been ${what}.`)

  const onRow = onRecord(name, (call, site) => findById(of(site), given(call).id))

  function save(kept: Row | undefined, call: Call, site: Site) {
    const rows = of(site)
    const row = { id: nextId(rows), ...kept, ...fieldsOf(call, texts) } as Row
    const others = rows.filter((other) => other !== kept)
    const reason = refuse?.(row, others, site)
    if (reason) return refusal(reason)
    Object.assign(row, complete?.(row, call, site))
    if (kept) Object.assign(kept, row)
    else rows.push(row)
    return done(row, kept ? 'updated' : 'added')
  }

  return {
    list:
      (shape: keyof typeof SHAPES = 'envelope'): Handler =>
      (call, site) => {
        const rows = filtered(of(site), filters, call, site).map((row) => withTexts(row, texts))
        return SHAPES[shape](rows, call)
      },
    one: onRow((row) => success(withTexts(row, texts))),
    add: ((call, site) => save(undefined, call, site)) as Handler,
    change: onRow(save),
    remove: onRow((row, _, site) => {
      takeOut(of(site), row)
      return done(row, 'deleted')
    }),
    /** Turns the row's `active` over. */
    toggle: onRow((row: Row & { active?: unknown }) => {
      row.active = Number(row.active) ? 0 : 1
      return done(row, row.active ? 'activated' : 'deactivated')
    }),
  }
}
