import { loadOrThrow, findCurrentVersion, throwRecordGone, findSameRecord } from '../http/currentVersion'
import { DataService } from '../http/DataService'
import { getRowsOrThrow, type ApiReply } from '../http/reply'
import { getSignedInUser } from '../session/session'
import { isSharedTemplate, type Template } from './template'

type TemplateListReply = ApiReply & { metadata?: { count?: number } }

/**
 * Loads the latest version of a template, for a write that sends the whole template. The service can't return a single
 * template, so this function searches the list. The list must contain all types, because the type of the template may
 * have changed. Shared templates have a separate list.
 */
export async function loadCurrentTemplate<T extends Template>(template: T): Promise<T> {
  const requestList = (path: string, page_no?: number) =>
    DataService.getMSGRequest<TemplateListReply>(path, { customer_id: getSignedInUser().societyId, page_no })
  if (isSharedTemplate(template)) return findCurrentVersion(template, requestList('v1/getdefaulttemplates'))
  for (let page = 1, loadedCount = 0; ; page++) {
    const reply = await loadOrThrow(requestList('v1/templates', page))
    const rows = getRowsOrThrow<T>(reply)
    const currentTemplate = findSameRecord(rows, template)
    if (currentTemplate) return currentTemplate
    loadedCount += rows.length
    if (!rows.length || !(loadedCount < Number(reply.metadata?.count))) return throwRecordGone()
  }
}
