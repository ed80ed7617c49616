import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { containsText } from '@/common/ui/lists/containsText'

/** Creates a search that loads all rows once and then filters them. If loading fails, the next search retries. */
export function createCachedSearch<Row>(
  requestRows: () => Promise<ApiReply<Row[]>>,
): (search: string) => Promise<Row[]> {
  let rows: Row[] | undefined
  return async (search) => {
    rows ??= getRowsOrThrow<Row>(await requestRows())
    return rows.filter((row) => containsText(row, search))
  }
}
