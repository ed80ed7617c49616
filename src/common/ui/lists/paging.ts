import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Pages } from './Pages'
import type { Table } from './Table'

export type ServerPages<Row> = Pick<
  Pages<Row>,
  | 'rows'
  | 'page'
  | 'count'
  | 'size'
  | 'hasMore'
  | 'loading'
  | 'failed'
  | 'reason'
  | 'loadAll'
  | 'isAppending'
  | 'goToPage'
  | 'showMore'
>

/** For example "Only 50 of 135 rows are loaded." Empty if all rows of the service are loaded. */
export function describeMissingRows(pages?: ServerPages<unknown>): string {
  if (!pages?.rows.length) return ''
  const { rows, count, hasMore, page, isAppending } = pages
  if (!hasMore && (isAppending || page <= 1)) return ''
  return insertValues(count ? LANG.LOADED_OF_COUNT : LANG.LOADED_OF_MORE, { loaded: rows.length, count: count ?? '' })
}

type TablePages = Pick<Table<unknown>, 'page' | 'pageCount' | 'offset' | 'total' | 'filter' | 'goToPage'> & {
  rows: readonly unknown[]
}

/**
 * The service sends the list in large pages. The table can split each of them into several smaller pages. After the
 * last smaller page, the next large page is loaded.
 */
export function createPaging(table?: TablePages, pages?: ServerPages<unknown>) {
  const rowsBefore = (pages && !table?.filter ? Math.max(0, pages.page - 1) * pages.size : 0) + (table?.offset ?? 0)
  const tableHasPageAt = (offset: number) =>
    Boolean(table && table.page + offset >= 1 && table.page + offset <= table.pageCount)

  async function goToNeighbourPage(offset: 1 | -1): Promise<void> {
    if (table && tableHasPageAt(offset)) return table.goToPage(table.page + offset)
    if (!pages || pages.loading) return
    await pages.goToPage(pages.page + offset)
    if (!pages.failed) table?.goToPage(offset > 0 ? 1 : table.pageCount)
  }

  return {
    from: rowsBefore + 1,
    to: rowsBefore + ((table ?? pages)?.rows.length ?? 0),
    count: pages && !table?.filter ? pages.count : table?.total,
    hasPrevious: tableHasPageAt(-1) || (pages?.page ?? 0) > 1,
    hasNext: tableHasPageAt(1) || Boolean(pages?.hasMore),
    goToNeighbourPage,
  }
}
