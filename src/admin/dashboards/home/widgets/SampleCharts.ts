/*
 * Draws three charts from fixed numbers written in the methods: one doughnut, and two
 * single-series charts that share `createSampleChart`. Each method sets `showComStaffChrt` to true
 * and then hands its chart to `drawChart` under its own chart id.
 */
import { LANG } from '@/common/language/texts'
import { createSeriesChart, createPieChart } from './charts'
import { Widgets } from './Widgets'

const TEALS = ['#18A2B8', '#4EC8DC', '#107A89']

/**
 * Labels and values come from the same record and therefore stay in the same order. Colours go by
 * position, and `TEALS` has three, one for each row of the present samples.
 */
const createSampleChart = (kind: 'columns' | 'bars', title: string, rows: Record<string, number>) =>
  createSeriesChart({
    kind,
    title,
    height: 250,
    labels: Object.keys(rows),
    series: [{ points: Object.values(rows).map((value, at) => ({ value, colour: TEALS[at], note: String(value) })) }],
  })

/** These charts load nothing. They show the same sample data for every site. */
export class SampleCharts extends Widgets {
  showComStaffChrt = true

  stockAgingChart(): void {
    const slices = [
      { label: LANG.STATUS_EXPIRED, value: 2, colour: 'red' },
      { label: LANG.OUT_OF_STOCK, value: 2, colour: 'orange' },
      { label: LANG.STOCK, value: 2, colour: 'green' },
    ]
    this.showComStaffChrt = true
    this.drawChart('stock_aging_chart', createPieChart({ kind: 'doughnut', title: LANG.EQUIPMENT_STOCK, slices }))
  }

  draw_amc(): void {
    this.showComStaffChrt = true
    this.drawChart('amcChart', createSampleChart('columns', LANG.AMC_EXPIRY_FORECAST, { Nov: 2, Dec: 2, Jan: 2 }))
  }

  draw_assetAge(): void {
    const rows = { 'This Month': -1, 'Till Feb': 0, 'Till May': 1 }
    this.showComStaffChrt = true
    this.drawChart('assetAgeChart', createSampleChart('bars', LANG.AGE_EXPIRY_FORECAST, rows))
  }
}
