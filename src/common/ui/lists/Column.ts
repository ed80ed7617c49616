import { formatDate } from '@/common/format/dates'
import type { Tone } from '@/common/toast'

interface ColumnOptions<Row> {
  label: string
  /** Hidden until the person ticks it in the menu of columns. */
  hidden?: boolean
  /** Makes the cell a link. */
  href?: (row: Row) => string | undefined
  /** Makes the cell a badge. */
  tone?: (row: Row) => Tone | undefined
  /** Aligned to the end, as amounts are. */
  numeric?: boolean
  /** Stays visible when a report scrolls sideways. Default: the first column. */
  pinned?: boolean
  /** For long texts. A phone shows each row as a card, and the text takes the card's whole width. */
  wide?: boolean
  /** The text doesn't wrap. For example, a date would otherwise wrap at its hyphens. */
  isOneLine?: boolean
  /** Returns the value to sort by. Default: the row's field named `key`, or else the text. False prevents sorting. */
  sort?: ((row: Row) => unknown) | false
  /** What an exported file contains instead of the text, such as an amount without its commas. */
  exportValue?: (row: Row) => string | number
  /** False leaves the column out of prints, for example because it contains links to files. */
  printed?: false
  /** The total below the column. True adds up the rows as money. A text is the service's total of all pages. */
  total?: true | string | ((rows: readonly Row[]) => string)
}

/** If `key` is not a field of the row, `text` is required. The list shows, filters, exports and prints this text. */
export type Column<Row> = ColumnOptions<Row> &
  ({ key: keyof Row & string; text?: (row: Row) => string } | { key: string; text: (row: Row) => string })

const getField = <Row>(row: Row, key: string): unknown => row[key as keyof Row]

/** A column for a field that contains a date. To show the time too, pass `formatDateTime` as `format`. */
export const dateColumn = <Row>(
  key: keyof Row & string,
  label: string,
  format: (when: string) => string = formatDate,
): Column<Row> => ({ key, label, isOneLine: true, text: (row) => format(row[key] as string) })

/** Always converted to a text, because a service may send a number in a field that is typed as a string. */
export const getCellText = <Row>(column: Column<Row>, row: Row) =>
  String((column.text ? column.text(row) : getField(row, column.key)) ?? '')

export const getExportText = <Row>(column: Column<Row>, row: Row) =>
  column.exportValue ? String(column.exportValue(row)) : getCellText(column, row)

/** Uses the stored field if there is one, because dates and amounts can't be sorted by the text that is shown. */
export function getSortValue<Row>(row: Row, key: string, column?: Column<Row>): unknown {
  if (column?.sort) return column.sort(row)
  return key in Object(row) ? getField(row, key) : column?.text?.(row)
}
