/*
 * Charts how much stock there is, by item or by category, and works out what one item lacks to
 * reach its reorder level. `procurementChart` clears the old state, requests the summary, then
 * calls `procurementChartView` to draw it and `procurementChartAssetWise` to add reorder figures
 * to the first item. Both can also be called later, to regroup the columns of the stored summary
 * or to pick another item, without a new request.
 */
import { VantixService } from '@/admin/services/VantixService'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getPercentage, createColumnChart } from './chartHelpers'
import { Widgets } from './Widgets'

interface Item {
  Name: string
  stock?: Record<string, Amount> | null
}

interface Summary {
  items?: Item[]
  category_available?: { category: unknown; available: Amount }[]
}

const STOCK_CHART = 'procurement__chart'

/**
 * `req_reorder` is the quantity missing to reach the reorder level. The other values are percentages, where 100% is the
 * stock plus `req_reorder`.
 */
function getReorderFigures({ stock }: Item) {
  // With a stock of 30 and a level of 40, 10 are missing and the whole is 40, which gives 75%
  // available, 25% to reorder and a level at 100%. With 50 in stock, `Math.max` stops at 0, so
  // 100% is available and the level is at 80%.
  const [stockCount, reorderLevel] = [parseAmount(stock?.Stock), parseAmount(stock?.['Reorder Level'])]
  const req_reorder = Math.max(0, sumAmounts([reorderLevel, -stockCount]))
  const getShare = (quantity: number) => getPercentage(quantity, sumAmounts([stockCount, req_reorder]))
  return {
    req_reorder,
    available_per: getShare(stockCount),
    req_reorder_per: getShare(req_reorder),
    reorder_per: getShare(reorderLevel),
  }
}

function createStockChart({ items, category_available }: Summary, isGroupedByItem: boolean) {
  return createColumnChart(
    LANG.DATA_IN_NUMBERS,
    isGroupedByItem
      ? (items ?? []).map(({ Name, stock }) => [Name, parseAmount(stock?.Stock)])
      : (category_available ?? []).map(({ category, available }) => [String(category ?? '-'), parseAmount(available)]),
  )
}

/** The stock of items, compared with their reorder levels. */
export class ProcurementWidgets extends Widgets {
  allinventoryItmes: object[] = []
  procurement_chart: Summary | [] = []
  invItem?: Item

  readonly getAllInventoryItem = this.createWidget({
    chartId: 'allinventoryItmes',
    // `void` discards the assigned array, so `prepare` returns nothing that could be handed to the
    // request.
    prepare: () => void (this.allinventoryItmes = []),
    request: VantixService.getAllInventoryItems,
    handleReply: ({ data = [] }: ApiReply) => (this.allinventoryItmes = getRowsOrThrow(data)),
  })

  /** With a category, the chart shows its items. Without one, it shows the categories. */
  readonly procurementChart = this.createWidget({
    chartId: STOCK_CHART,
    prepare: (warehouse?: string, category?: string) => {
      Object.assign(this, { procurement_chart: [], invItem: undefined })
      return { warehouse, category }
    },
    request: ({ warehouse, category }) => VantixService.getProcurementChart(warehouse, category),
    handleReply: ({ data }: ApiReply<Summary>, { category }) => {
      this.procurement_chart = data ?? []
      this.procurementChartView(Boolean(category))
      this.procurementChartAssetWise(data?.items?.[0])
    },
  })

  get procurement_chart_loading(): boolean {
    return this.host.isPending(STOCK_CHART)
  }

  override start(): void {
    this.loadInBackground(this.getAllInventoryItem())
  }

  procurementChartView(isGroupedByItem = false): void {
    // Until a reply brings data, `procurement_chart` is an empty array without `items` or
    // categories, and the chart gets no columns.
    this.drawChart(STOCK_CHART, createStockChart(this.procurement_chart as Summary, isGroupedByItem))
  }

  procurementChartAssetWise(item?: Item): void {
    this.invItem = item
    // Spreading the figures last overwrites those of an earlier call. They derive from the stock
    // and the reorder level alone, so repeating this for an item gives the same result.
    if (this.invItem) this.invItem.stock = { ...this.invItem.stock, ...getReorderFigures(this.invItem) }
  }
}
