import { formatDate } from '@/common/format/dates'
import type { Tone } from '@/common/toast'

interface ColumnOptions<Row> {
  label: string
  /** Until the person ticks it in the column chooser. */
  hidden?: boolean
  /** Makes the cell a link. */
  href?: (row: Row) => string | undefined
  /** Makes the cell a badge. */
  tone?: (row: Row) => Tone | undefined
  /** Aligned to the end, as amounts are. */
  numeric?: boolean
  /** Stays in view in a report, in place of the first column. */
  pinned?: boolean
  /** Running text, which takes a card's whole width. */
  wide?: boolean
  /** Stays on one line, as a date does, which would break at its hyphens. */
  isOneLine?: boolean
  /** What to sort by where the field would mislead, such as an id that is shown as a name. False: not sortable. */
  sort?: ((row: Row) => unknown) | false
  /** What a CSV or a spreadsheet gets in place of the text, such as an amount without its commas. */
  exportValue?: (row: Row) => string | number
  /** False leaves out what paper cannot use, such as the link to a file. */
  printed?: false
  /** Stands under the column. True adds the rows up as money; a text is the service's total of all its pages. */
  total?: true | string | ((rows: readonly Row[]) => string)
}

/** A field of the row, or any other key with a `text`. The text is what is shown, filtered, exported and printed. */
export type Column<Row> = ColumnOptions<Row> &
  ({ key: keyof Row & string; text?: (row: Row) => string } | { key: string; text: (row: Row) => string })

const getField = <Row>(row: Row, key: string): unknown => row[key as keyof Row]

/** Sorted as it is stored. Shown as a day, unless `format` is another, such as `formatStamp`. */
export const dateColumn = <Row>(
  key: keyof Row & string,
  label: string,
  format: (when: string) => string = formatDate,
): Column<Row> => ({ key, label, isOneLine: true, text: (row) => format(row[key] as string) })

/** What is typed as a text here may be a number, where it was JSON within JSON. */
export const getCellText = <Row>(column: Column<Row>, row: Row) =>
  String((column.text ? column.text(row) : getField(row, column.key)) ?? '')

export const getExportText = <Row>(column: Column<Row>, row: Row) =>
  column.exportValue ? String(column.exportValue(row)) : getCellText(column, row)

/** The field where there is one: dates and amounts sort rightly as they are stored, not as they are shown. */
export function getSortValue<Row>(row: Row, key: string, column?: Column<Row>): unknown {
  if (column?.sort) return column.sort(row)
  return key in Object(row) ? getField(row, key) : column?.text?.(row)
}
