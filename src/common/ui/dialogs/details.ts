// Dialogs that only show something.
import type { Column } from '../lists/Column'
import type { TableOptions } from '../lists/Table'
import { ask } from './ask'
import { openDialog } from './openDialog'

/** A record's fields. With `labels`, those that have one, in the labels' order; else all, as they are stored. */
export const showDetail = (heading: string, record: object, labels?: Record<string, string>) =>
  openDialog(() => import('./RecordDialog.vue'), { heading, record, labels })

/** A record, or its JSON text, as a tree. Text that is no JSON is shown as it stands. */
export const showJson = (heading: string, json: unknown = {}) =>
  openDialog(() => import('./JsonDialog.vue'), { heading, json })

export interface TableDetail<Row> extends TableOptions<Row> {
  /** Default: the rows' own fields. */
  columns?: readonly Column<Row>[]
}

export function showTableDetail<Row extends object>(heading: string, rows: readonly Row[], how: TableDetail<Row> = {}) {
  return openDialog(
    () => import('./TableDialog.vue'),
    { heading, rows, how: how as TableDetail<object> },
    { size: 'lg' },
  )
}

export const showMessageOnly = (heading: string, message: string | readonly string[]) =>
  ask({ heading, lines: [message].flat(), cancel: false })
