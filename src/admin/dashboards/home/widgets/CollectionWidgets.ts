import type { DateValue } from '@/common/format/dates'
import type { ApiReply } from '@/common/http/reply'
import { collectionChart, collectionRows, getPaymentAnalytics } from '../operations/collections/collection'
import type { CollectionRow, Groups } from '../operations/collections/collection'
import { createSeriesChart } from './charts'
import { Widgets } from './Widgets'

/** The operations panel's chart of collection against dues, for a dashboard. */
export class CollectionWidgets extends Widgets {
  /** The headings, then a row for each group. */
  paymentAnalytic: (string[] | CollectionRow)[] = []

  readonly paymentAnalytics = this.createWidget({
    chartId: 'chart_div',
    prepare: (cycle?: DateValue) => cycle,
    request: getPaymentAnalytics,
    handleReply: ({ data }: ApiReply<Groups>) => {
      const rows = collectionRows(data)
      this.paymentAnalytic = [['Genre', 'Collection', '', 'Due', ''], ...rows]
      return rows
    },
    createChart: (rows) => createSeriesChart(collectionChart(rows)),
  })
}
