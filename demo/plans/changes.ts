import { currentTimestamp } from '@/common/format/dates'
import { applyFilters, LIST_FORMATS, type Filter } from '../core/collection'
import type { Call, Handler, AnyRecord, Site } from '../core/route'
import { perSite } from '../core/share'

const ADMINISTRATOR = 1

/** The history of a register. It begins with each record as it was when the site was set up. */
export function changeLog(first: (site: Site) => AnyRecord[], filters: Record<string, Filter<AnyRecord>>) {
  const rows = perSite((site) =>
    first(site).map((row): AnyRecord => ({ ...row, updated_at: '2021-04-01 10:00:00', updated_by: ADMINISTRATOR })),
  )

  return {
    /** Makes a change and enters the rows that `after` gives for its reply. */
    recording:
      (change: Handler, after: (call: Call, site: Site, reply: AnyRecord) => AnyRecord[]): Handler =>
      (call, site) => {
        const log = rows(site)
        const reply = change(call, site) as AnyRecord
        const signed = { updated_at: currentTimestamp(), updated_by: call.user.id }
        if (reply.status === 'success') log.unshift(...after(call, site, reply).map((row) => ({ ...row, ...signed })))
        return reply
      },
    list: ((call, site) => LIST_FORMATS.total(applyFilters(rows(site), filters, call, site), call)) as Handler,
  }
}
