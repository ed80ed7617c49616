import { readBeforeWrite, findCurrentVersion, throwRecordGone, findSameRecord } from '../http/current'
import { DataService } from '../http/DataService'
import { getRowsOrThrow, type ApiReply } from '../http/reply'
import { getSignedInUser } from '../session/session'
import { isSharedTemplate, type Template } from './template'

type Listed = ApiReply & { metadata?: { count?: number } }

/**
 * The template as the service has it now, for a write that sends it whole. There is no call for one template, and its
 * type may have changed, so it is looked for in the list of all types. The shared ones have a list of their own.
 */
export async function loadCurrentTemplate<T extends Template>(template: T): Promise<T> {
  const read = (path: string, page_no?: number) =>
    DataService.getMSGRequest<Listed>(path, { customer_id: getSignedInUser().societyId, page_no })
  if (isSharedTemplate(template)) return findCurrentVersion(template, read('v1/getdefaulttemplates'))
  for (let page = 1, seen = 0; ; page++) {
    const reply = await readBeforeWrite(read('v1/templates', page))
    const rows = getRowsOrThrow<T>(reply)
    const now = findSameRecord(rows, template)
    if (now) return now
    seen += rows.length
    if (!rows.length || !(seen < Number(reply.metadata?.count))) return throwRecordGone()
  }
}
