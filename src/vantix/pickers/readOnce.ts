import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { containsText } from '@/common/ui/lists/matches'

/** A picker's list that is read as it opens and searched here. A read that failed is repeated by the next search. */
export function createCachedSearch<Row>(
  requestRows: () => Promise<ApiReply<Row[]>>,
): (search: string) => Promise<Row[]> {
  let rows: Row[] | undefined
  return async (search) => {
    rows ??= getRowsOrThrow<Row>(await requestRows())
    return rows.filter((row) => containsText(row, search))
  }
}
