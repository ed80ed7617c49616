// Helpers for sample records. Their dates lie around the moment the site starts, so that it never looks abandoned.
// Times are stamped in UTC. Days are those of the local calendar, since the site runs where its visitor sits.
import { formatDate, parseServerTime, type DateValue } from '@/common/format/dates'

export const HOUR = 3_600_000
export const DAY = 24 * HOUR

/** "YYYY-MM-DD HH:mm:ss" in UTC, as the services stamp their records; so many milliseconds from now. */
export const timestamp = (fromNow = 0) => new Date(Date.now() + fromNow).toISOString().slice(0, 19).replace('T', ' ')

/** The local day of a UTC stamp, or of any other time. */
export const toLocalDay = (time: DateValue) => formatDate(parseServerTime(time), 'YYYY-MM-DD')

export const dayFromToday = (daysFromNow = 0) => dateInMonth(0, new Date().getDate() + daysFromNow)

/** A day of the month that lies so many months from this one. Day 0 is the last of the month before. */
export function dateInMonth(monthsFromNow: number, date = 1): string {
  const now = new Date()
  return toLocalDay(new Date(now.getFullYear(), now.getMonth() + monthsFromNow, date))
}

/** The list's nth entry, going round: variety without chance. */
export const nthInCycle = <T>(list: readonly T[], n: number): T => list[n % list.length]!

export const times = <T>(count: number, create: (n: number) => T): T[] => Array.from({ length: count }, (_, n) => create(n))

export const nextId = (records: readonly { id: number }[]) =>
  records.reduce((highest, { id }) => Math.max(highest, id), 0) + 1

/** The days from the first to the last, but none that is still to come, and no more than the last thousand. */
export const pastDays = (from: string, to: string) =>
  times(1000, (n) => dayFromToday(n - 999)).filter((one) => one >= from && one <= to)

/** Each key with its rows, in the order in which the keys first occur. */
export function groupBy<Row, Key>(rows: readonly Row[], getKey: (row: Row) => Key): [Key, Row[]][] {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) (groups.get(getKey(row)) ?? groups.set(getKey(row), []).get(getKey(row))!).push(row)
  return [...groups]
}
