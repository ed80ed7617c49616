import { rowsOrThrow, type ApiReply } from '@/common/http/reply'
import { matches } from '@/common/ui/lists/matches'

/** A picker's list that is read as it opens and searched here. A read that failed is repeated by the next search. */
export function readOnce<Row>(read: () => Promise<ApiReply<Row[]>>): (search: string) => Promise<Row[]> {
  let rows: Row[] | undefined
  return async (search) => {
    rows ??= rowsOrThrow<Row>(await read())
    return rows.filter((row) => matches(row, search))
  }
}
