import type { Fields } from '../inputs/fields'
import type { PagedTableOptions } from '../lists/PagedTableController'
import { openDialog } from './openDialog'

/** A dialog with a list that it loads itself. `PagedTable` shows the same inside a page. */
export function showPagedTable<Row extends object, const F extends Fields = Fields>(
  options: PagedTableOptions<Row, F>,
) {
  const props = { options: options as unknown as PagedTableOptions<object> }
  return openDialog(() => import('./PagedTableDialog.vue'), props, { size: options.columns.length > 7 ? 'xl' : 'lg' })
}
