import { currentTimestamp } from '@/common/format/dates'
import { filtered, SHAPES, type Filter } from '../core/collection'
import type { Call, Handler, Loose, Site } from '../core/route'
import { share } from '../core/share'

const ADMINISTRATOR = 1

/** The history of a register. It begins with each record as it was when the site was set up. */
export function changeLog(first: (site: Site) => Loose[], filters: Record<string, Filter<Loose>>) {
  const rows = share((site) =>
    first(site).map((row): Loose => ({ ...row, updated_at: '2021-04-01 10:00:00', updated_by: ADMINISTRATOR })),
  )

  return {
    /** Makes a change and enters the rows that `after` gives for its reply. */
    recording:
      (change: Handler, after: (call: Call, site: Site, reply: Loose) => Loose[]): Handler =>
      (call, site) => {
        const log = rows(site)
        const reply = change(call, site) as Loose
        const signed = { updated_at: currentTimestamp(), updated_by: call.user.id }
        if (reply.status === 'success') log.unshift(...after(call, site, reply).map((row) => ({ ...row, ...signed })))
        return reply
      },
    list: ((call, site) => SHAPES.total(filtered(rows(site), filters, call, site), call)) as Handler,
  }
}
