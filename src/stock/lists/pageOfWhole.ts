import { containsList, parseListReply } from '@/common/http/reply'
import type { Paging } from '@/vantix/records/node'

/** Makes a call that answers all its rows at once look like one that pages. A refusal passes as it is. */
export async function cutIntoPage(request: Promise<unknown>, { page_no, per_page }: Paging): Promise<unknown> {
  const reply = await request
  if (!containsList(reply)) return reply
  const { rows } = parseListReply(reply)
  const data = rows.slice((page_no - 1) * per_page, page_no * per_page)
  return { status: 'success', data, metadata: { page_no, per_page, count: rows.length } }
}
