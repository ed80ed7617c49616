import type { DateValue } from '@/common/format/dates'
import type { ApiReply } from '@/common/http/reply'
import { createCollectionChart, toCollectionRows, requestPaymentAnalytics } from '../operations/collections/collection'
import type { CollectionRow, CollectionByGroup } from '../operations/collections/collection'
import { createSeriesChart } from './charts'
import { Widgets } from './Widgets'

/** The operations panel's chart of collections and dues, as a widget for dashboards. */
export class CollectionWidgets extends Widgets {
  /** The headings, then a row for each group. */
  paymentAnalytic: (string[] | CollectionRow)[] = []

  readonly paymentAnalytics = this.createWidget({
    chartId: 'chart_div',
    prepare: (cycle?: DateValue) => cycle,
    request: requestPaymentAnalytics,
    handleReply: ({ data }: ApiReply<CollectionByGroup>) => {
      const rows = toCollectionRows(data)
      this.paymentAnalytic = [['Genre', 'Collection', '', 'Due', ''], ...rows]
      return rows
    },
    createChart: (rows) => createSeriesChart(createCollectionChart(rows)),
  })
}
