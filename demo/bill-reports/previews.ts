// The bulk preview. Its bills become ready one after the other, so that there is a progress to watch.
import { sumAmounts } from '@/common/format/money'
import { asText, type Draft } from '../books/draftBill'
import { pagedReply, refusal, success, type AnyRecord, type Routes, type Site } from '../core/route'
import { timestamp } from '../core/sample'
import { perSite } from '../core/share'
import { draftsOfMonth, isLike } from './monthBills'
import { billsFile } from './summary'

const MS_PER_BILL = 60

const stored = perSite(() => ({ previews: [] as (Draft & { readyAt: number; created_at: string })[] }))

const previewsLike = (site: Site, like?: string) => stored(site).previews.filter((bill) => isLike(bill, like))

const readyLike = (site: Site, like?: string) => previewsLike(site, like).filter(({ readyAt }) => readyAt <= Date.now())

const draftsFor = (site: Site, query: AnyRecord) =>
  draftsOfMonth(site, { month: query.billing_cycle, like: query.unit_like, plan: query.bill_type })
    .map(({ draft }) => draft)
    .filter((draft) => typeof draft !== 'string')

function dropLike(site: Site, like?: string): void {
  stored(site).previews = stored(site).previews.filter((bill) => !isLike(bill, like))
}

export const bulkPreviewRoutes: Routes = {
  'GET main/v2/generatePreviewBillsByUsers': ({ query }, site) => {
    const drafts = draftsFor(site, query)
    if (query.export) return billsFile(site, drafts)
    if (!drafts.length) return refusal('These units have no billing cycle in that month.')
    dropLike(site, query.unit_like)
    const timed = drafts.map((draft, n) => ({ ...draft, readyAt: Date.now() + n * MS_PER_BILL, created_at: timestamp() }))
    stored(site).previews.push(...timed)
    return success(undefined, 'The preview has been started.')
  },
  'GET main/checkpreviewcount': ({ query }, site) =>
    success({
      done: readyLike(site, query.unit_like).length,
      total: String(previewsLike(site, query.unit_like).length),
    }),
  'GET main/previewstatus': (call, site) =>
    pagedReply(
      readyLike(site, call.query.unit_no).map(
        ({ flat_no, billing_month, bill_date, created_at, cur_amt, cur_tax }) => ({
          flat_no,
          billing_month,
          bill_date,
          created_at,
          amount: asText(sumAmounts([cur_amt, cur_tax])),
        }),
      ),
      call,
    ),
  'GET main/downloadpreview': ({ query }, site) => billsFile(site, readyLike(site, query.unit_like)),
  'GET main/deletepreview': ({ query }, site) => {
    dropLike(site, query.unit_like)
    return success(undefined, 'The previews have been deleted.')
  },
}
