import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { Pages } from './Pages'
import type { Table } from './Table'

/** What a list needs of `Pages`. */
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
  | 'goTo'
  | 'showMore'
>

/** "Only 50 of 135 rows are loaded." Empty when the list holds all that the service has. */
export function describeLoadedPart(pages?: ServerPages<unknown>): string {
  if (!pages?.rows.length) return ''
  const { rows, count, hasMore, page, isAppending } = pages
  if (!hasMore && (isAppending || page <= 1)) return ''
  return fill(count ? LANG.LOADED_OF_COUNT : LANG.LOADED_OF_MORE, { loaded: rows.length, count: count ?? '' })
}

type TablePages = Pick<Table<unknown>, 'page' | 'pageCount' | 'offset' | 'total' | 'filter' | 'goTo'> & {
  rows: readonly unknown[]
}

/** One pager for a table over the service's pages: past the table's last page it asks the service for its next. */
export function createPaging(table?: TablePages, pages?: ServerPages<unknown>) {
  const before = (pages && !table?.filter ? Math.max(0, pages.page - 1) * pages.size : 0) + (table?.offset ?? 0)
  const hasInTable = (by: number) => Boolean(table && table.page + by >= 1 && table.page + by <= table.pageCount)

  async function step(by: 1 | -1): Promise<void> {
    if (table && hasInTable(by)) return table.goTo(table.page + by)
    if (!pages || pages.loading) return
    await pages.goTo(pages.page + by)
    if (!pages.failed) table?.goTo(by > 0 ? 1 : table.pageCount)
  }

  return {
    from: before + 1,
    to: before + ((table ?? pages)?.rows.length ?? 0),
    count: pages && !table?.filter ? pages.count : table?.total,
    hasPrevious: hasInTable(-1) || (pages?.page ?? 0) > 1,
    hasNext: hasInTable(1) || Boolean(pages?.hasMore),
    step,
  }
}
