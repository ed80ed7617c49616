// The paid and the due amounts of a month, for the operations panel and for a widget on dashboards.
import type { SeriesData } from '@/common/charts/seriesOption'
import { getYM } from '@/common/format/billingMonths'
import type { DateValue } from '@/common/format/dates'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'

/** The keys are the names of groups of units, such as towers. */
export type CollectionByGroup = Record<string, { pay?: Amount; bill?: Amount } | null>

export type CollectionRow = [group: string, collected: number, share: string, due: number, dueShare: string]

/** `month` is "YYYY-MM" or any day of the month. If it is missing, the service chooses the month. */
export function requestPaymentAnalytics(month?: DateValue) {
  const query = { billing_month: getYM(month, '') || undefined }
  return DataService.getRequest<ApiReply<CollectionByGroup>>(
    encodedPath`paymentAnalytics/${getSignedInUser().societyId}`,
    query,
  )
}

const formatShare = (amount: number, billed: number) => `${(billed && (amount / billed) * 100).toFixed(2)}%`

export const toCollectionRows = (groups?: CollectionByGroup | null) =>
  Object.entries(groups ?? {}).map(([group, figures]): CollectionRow => {
    const [paid, billed] = [parseAmount(figures?.pay), parseAmount(figures?.bill)]
    const due = sumAmounts([billed, -paid])
    return [group, paid, formatShare(paid, billed), due, formatShare(due, billed)]
  })

export const createCollectionChart = (
  rows: readonly CollectionRow[],
): SeriesData & { title: string; height: number } => ({
  title: LANG.COLLECTION_AGAINST_DUES,
  height: 300,
  kind: 'columns',
  stacked: 'percent',
  notesInside: true,
  labels: rows.map(([group]) => group),
  series: [
    { name: LANG.COLLECTION, colour: '#8cc5a0', points: rows.map(([, value, note]) => ({ value, note })) },
    { name: LANG.AMOUNT_DUE_SHORT, colour: '#eab3a5', points: rows.map(([, , , value, note]) => ({ value, note })) },
  ],
})
