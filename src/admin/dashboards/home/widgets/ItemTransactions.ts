/*
 * Reports the stock movements of one warehouse over a period, as a doughnut of totals and as
 * stacked columns by item. `kpiItemTxnReport` settles the warehouse first, then the dates, and
 * then sends one request whose rows fill the columns and whose metadata fills the doughnut. The
 * warehouse list comes from the shared `LookUps` widget. Types and colours are parallel lists in
 * the input, so both charts paint a type alike.
 */
import { VantixService } from '@/admin/services/VantixService'
import { parseAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type Metadata } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { createSeriesChart, createPieChart } from './charts'
import { LookUps } from './LookUps'
import { getMonthPeriod, MONTH_NAMES } from './periods'
import { Widgets } from './Widgets'

/** By type of transaction. */
type Counts = Record<string, Amount> | null | undefined

interface Item {
  name: string
  s: Counts
}

const [SUMMARY_CHART, ITEMS_CHART] = ['kpiItemTxnReportSummary', 'kpiItemTxnReportItems']

/**
 * `getMonth` counts from 0, hence the 1 added. Months are text without a leading zero, so March is
 * "3" both in the choices and in the default. `types` and `colors` belong together by position, so
 * a change to one list needs the same change in the other.
 */
const createDefaultReportInput = (now = new Date()) => ({
  /** With "month", `from` and `to` are calculated from `month` and `year`. Otherwise, the person enters them. */
  date_type: 'month',
  months: MONTH_NAMES.map((name, at) => ({ name, val: String(at + 1) })),
  years: [2, 1, 0].map((yearsBack) => String(now.getFullYear() - yearsBack)),
  types: ['ISSUE', 'RECEIVE', 'TRANSFER-IN', 'TRANSFER-OUT', 'ADJUST', 'RETURN'],
  colors: ['red', 'green', 'blue', 'skyblue', 'orange', 'black'],
  month: String(now.getMonth() + 1),
  year: String(now.getFullYear()),
  warehouse: '',
  category: '',
  from: '',
  to: '',
})

type Input = ReturnType<typeof createDefaultReportInput>

/**
 * Slices 1 to 4, from RECEIVE to ADJUST, are pulled out, while ISSUE and RETURN stay in place.
 */
function createSummaryChart(counts: Counts, { types, colors }: Input) {
  const slices = types.map((label, at) => ({
    label,
    value: parseAmount(counts?.[label]),
    colour: colors[at],
    isPulledOut: at > 0 && at < 5,
  }))
  return createPieChart({ kind: 'doughnut', title: LANG.TRANSACTION_SUMMARY_TITLE, slices })
}

/**
 * A type becomes a series with one point per item, in the order of the labels.
 */
const createItemsChart = (items: Item[], { types, colors }: Input) =>
  createSeriesChart({
    ...{
      kind: 'columns',
      title: LANG.ITEM_WISE_DISTRIBUTION,
      height: 260,
      stacked: 'sum',
      legend: 'none',
      labelAngle: 45,
    },
    labels: items.map(({ name }) => name),
    series: types.map((name, at) => ({
      name,
      colour: colors[at],
      points: items.map(({ s }) => ({ value: parseAmount(s?.[name]) })),
    })),
  })

/** What was added to a warehouse and removed from it, by type of transaction and by item. */
export class ItemTransactions extends Widgets {
  kpiItemTxnReportInput = createDefaultReportInput()
  kpiItemTxnReportData?: { d: Item[]; m?: Metadata }

  get kpiItemTxnLoading(): boolean {
    return this.host.isPending(ITEMS_CHART)
  }

  /** Loads the report of the selected or first warehouse. The view "export" opens the report as a file. */
  async kpiItemTxnReport(view?: string): Promise<void> {
    const input = this.kpiItemTxnReportInput
    if (!input.warehouse) {
      const lookUps = this.host.getWidgets(LookUps)
      await lookUps.getAllWarehouses()
      // Assigns only while the field is still empty, so a warehouse chosen during the wait wins
      // over the first one in the list.
      input.warehouse ||= lookUps.expWarehouses?.[0]?.uuid ?? ''
      if (!input.warehouse) return
    }
    if (input.date_type === 'month') {
      const { startDate, endDate } = getMonthPeriod(input.year, input.month)
      Object.assign(input, { from: startDate, to: endDate })
    }
    const { warehouse, from, to, category } = input
    const request = VantixService.getItemTxn(warehouse, from, to, view, category ? [category] : [])
    // Leaves before the old report is cleared, so a call that yields no request keeps
    // `kpiItemTxnReportData`.
    if (!request) return

    this.kpiItemTxnReportData = undefined
    const reply = await this.getReplyOrThrow(ITEMS_CHART, request)
    if (!reply) return
    const items = getRowsOrThrow<Item>(reply.data ?? [])
    this.kpiItemTxnReportData = { d: items, m: reply.metadata }
    this.drawChart(SUMMARY_CHART, createSummaryChart(reply.metadata?.summary as Counts, input))
    this.drawChart(ITEMS_CHART, createItemsChart(items, input))
  }
}
