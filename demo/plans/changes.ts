import { currentTimestamp } from '@/common/format/dates'
import { applyFilters, LIST_FORMATS, type Filter } from '../core/crudHandlers'
import type { Call, Handler, AnyRecord, Site } from '../core/route'
import { perSite } from '../core/perSite'

const ADMINISTRATOR_ID = 1

/** The history of a list of records. It begins with the first version of each record. */
export function createChangeLog(getFirstRows: (site: Site) => AnyRecord[], filters: Record<string, Filter<AnyRecord>>) {
  const rows = perSite((site) =>
    getFirstRows(site).map((row): AnyRecord => ({
      ...row,
      updated_at: '2021-04-01 10:00:00',
      updated_by: ADMINISTRATOR_ID,
    })),
  )

  return {
    /**
     * Creates a handler that calls `change`. If it succeeds, the rows from `getChangedRows` are added to the history.
     */
    recordChanges:
      (change: Handler, getChangedRows: (call: Call, site: Site, reply: AnyRecord) => AnyRecord[]): Handler =>
      (call, site) => {
        const log = rows(site)
        const reply = change(call, site) as AnyRecord
        const changeFields = { updated_at: currentTimestamp(), updated_by: call.user.id }
        if (reply.status === 'success')
          log.unshift(...getChangedRows(call, site, reply).map((row) => ({ ...row, ...changeFields })))
        return reply
      },
    list: ((call, site) => LIST_FORMATS.total(applyFilters(rows(site), filters, call, site), call)) as Handler,
  }
}
