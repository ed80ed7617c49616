// Helpers to search records by the parameters of a request. Numbers in them often arrive as text.

export const findById = <Row extends { id?: unknown }>(rows: readonly Row[], id: unknown) =>
  rows.find((row) => row.id === Number(id))

export function removeRow<Row>(rows: Row[], row: Row): void {
  if (rows.includes(row)) rows.splice(rows.indexOf(row), 1)
}

/** Ignores upper and lower case. An undefined `part` is contained in every text. */
export const contains = (text: unknown, part = '') => `${text ?? ''}`.toLowerCase().includes(part.toLowerCase())

/** Compares only the days, and includes both ends. Without `from` or `to`, the period is open on that side. */
export function isDayBetween(time: string, from = '', to = '9999'): boolean {
  const day = time.slice(0, 10)
  return day >= from.slice(0, 10) && day <= to.slice(0, 10)
}

/** Turns "2024-03-15" into "202403". */
export const toBillingMonth = (day: string) => day.slice(0, 7).replace('-', '')
