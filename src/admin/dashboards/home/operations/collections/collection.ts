// Collection against dues, for the panel's card and for the dashboard's widget.
import type { SeriesData } from '@/common/charts/seriesOption'
import { getYM } from '@/common/format/billingMonths'
import type { DateValue } from '@/common/format/dates'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'

/** What was billed and paid, by the name of a group of units. */
export type Groups = Record<string, { pay?: Amount; bill?: Amount } | null>

export type CollectionRow = [group: string, collected: number, share: string, due: number, dueShare: string]

/** `cycle` is a month, "YYYY-MM", or any day of it. Without one, the service chooses the month. */
export function getPaymentAnalytics(cycle?: DateValue) {
  const query = { billing_month: getYM(cycle, '') || undefined }
  return DataService.getRequest<ApiReply<Groups>>(encodedPath`paymentAnalytics/${getSignedInUser().societyId}`, query)
}

const shareOf = (part: number, billed: number) => `${(billed && (part / billed) * 100).toFixed(2)}%`

export const collectionRows = (groups?: Groups | null) =>
  Object.entries(groups ?? {}).map(([group, figures]): CollectionRow => {
    const [pay, bill] = [parseAmount(figures?.pay), parseAmount(figures?.bill)]
    const due = sumAmounts([bill, -pay])
    return [group, pay, shareOf(pay, bill), due, shareOf(due, bill)]
  })

export const collectionChart = (rows: readonly CollectionRow[]): SeriesData & { title: string; height: number } => ({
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
