import type { DateValue } from '@/common/format/dates'
import type { ApiReply } from '@/common/http/reply'
import { collectionChart, collectionRows, getPaymentAnalytics } from '../operations/collections/collection'
import type { CollectionRow, Groups } from '../operations/collections/collection'
import { series } from './charts'
import { Widgets } from './Widgets'

/** The operations panel's chart of collection against dues, for a dashboard. */
export class CollectionWidgets extends Widgets {
  /** The headings, then a row for each group. */
  paymentAnalytic: (string[] | CollectionRow)[] = []

  readonly paymentAnalytics = this.widget({
    id: 'chart_div',
    period: (cycle?: DateValue) => cycle,
    request: getPaymentAnalytics,
    rows: ({ data }: ApiReply<Groups>) => {
      const rows = collectionRows(data)
      this.paymentAnalytic = [['Genre', 'Collection', '', 'Due', ''], ...rows]
      return rows
    },
    chart: (rows) => series(collectionChart(rows)),
  })
}
