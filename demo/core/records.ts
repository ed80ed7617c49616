// Finding and sifting records by what a call names, which arrives as text as often as not.

export const findById = <Row extends { id?: unknown }>(rows: readonly Row[], id: unknown) =>
  rows.find((row) => row.id === Number(id))

export function removeRow<Row>(rows: Row[], row: Row): void {
  if (rows.includes(row)) rows.splice(rows.indexOf(row), 1)
}

/** Whatever the case. Every text contains a part that is not given. */
export const contains = (text: unknown, part = '') => `${text ?? ''}`.toLowerCase().includes(part.toLowerCase())

/** By whole days, the first and the last included. An end that is not given is open. */
export function isDayBetween(time: string, from = '', to = '9999'): boolean {
  const day = time.slice(0, 10)
  return day >= from.slice(0, 10) && day <= to.slice(0, 10)
}

/** "2024-03-15" as "202403". */
export const toBillingMonth = (day: string) => day.slice(0, 7).replace('-', '')
