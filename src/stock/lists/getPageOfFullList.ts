import { containsList, parseListReply } from '@/common/http/reply'
import type { Paging } from '@/vantix/records/node'

/** Returns one page of a reply that contains all rows. If the service refused, returns the reply unchanged. */
export async function getPageOfFullList(
  pendingReply: Promise<unknown>,
  { page_no, per_page }: Paging,
): Promise<unknown> {
  const reply = await pendingReply
  if (!containsList(reply)) return reply
  const { rows } = parseListReply(reply)
  const data = rows.slice((page_no - 1) * per_page, page_no * per_page)
  return { status: 'success', data, metadata: { page_no, per_page, count: rows.length } }
}
