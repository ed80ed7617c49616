// The preview of many bills. They become ready one after the other, so that the screen can show the progress.
import { sumAmounts } from '@/common/format/money'
import { toAmountText, type BillDraft } from '../books/calculateBill'
import { pagedReply, refusal, success, type AnyRecord, type Routes, type Site } from '../core/route'
import { timestamp } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { createMonthDrafts, hasUnitPrefix } from './monthBills'
import { exportBills } from './summary'

const MS_PER_BILL = 60

const previewStore = perSite(() => ({ previews: [] as (BillDraft & { readyAt: number; created_at: string })[] }))

const getPreviews = (site: Site, like?: string) =>
  previewStore(site).previews.filter((bill) => hasUnitPrefix(bill, like))

const getReadyPreviews = (site: Site, like?: string) =>
  getPreviews(site, like).filter(({ readyAt }) => readyAt <= Date.now())

const createPreviewDrafts = (site: Site, query: AnyRecord) =>
  createMonthDrafts(site, { month: query.billing_cycle, like: query.unit_like, plan: query.bill_type })
    .map(({ draft }) => draft)
    .filter((draft) => typeof draft !== 'string')

function removePreviews(site: Site, like?: string): void {
  previewStore(site).previews = previewStore(site).previews.filter((bill) => !hasUnitPrefix(bill, like))
}

export const bulkPreviewRoutes: Routes = {
  'GET main/v2/generatePreviewBillsByUsers': ({ query }, site) => {
    const drafts = createPreviewDrafts(site, query)
    if (query.export) return exportBills(site, drafts)
    if (!drafts.length) return refusal('These units have no billing cycle in that month.')
    removePreviews(site, query.unit_like)
    const newPreviews = drafts.map((draft, n) => ({
      ...draft,
      readyAt: Date.now() + n * MS_PER_BILL,
      created_at: timestamp(),
    }))
    previewStore(site).previews.push(...newPreviews)
    return success(undefined, 'The preview has been started.')
  },
  'GET main/checkpreviewcount': ({ query }, site) =>
    success({
      done: getReadyPreviews(site, query.unit_like).length,
      total: String(getPreviews(site, query.unit_like).length),
    }),
  'GET main/previewstatus': (call, site) =>
    pagedReply(
      getReadyPreviews(site, call.query.unit_no).map(
        ({ flat_no, billing_month, bill_date, created_at, cur_amt, cur_tax }) => ({
          flat_no,
          billing_month,
          bill_date,
          created_at,
          amount: toAmountText(sumAmounts([cur_amt, cur_tax])),
        }),
      ),
      call,
    ),
  'GET main/downloadpreview': ({ query }, site) => exportBills(site, getReadyPreviews(site, query.unit_like)),
  'GET main/deletepreview': ({ query }, site) => {
    removePreviews(site, query.unit_like)
    return success(undefined, 'The previews have been deleted.')
  },
}
