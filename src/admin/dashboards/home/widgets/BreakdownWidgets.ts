import { VantixService } from '@/admin/services/VantixService'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { createGauge, createPieChart } from './charts'
import { getStatusGroup } from './componentData'
import { createGaugeBands, GREEN, ORANGE, getPercentage, RED, YELLOW } from './chartHelpers'
import { openAssetData, type Row } from './listDialog'
import { getDateBefore, EARLIEST_DATE, type NumberOrText } from './periods'
import type { StatusGroup, StatusRow } from './statusResult'
import type { WidgetHost } from './WidgetHost'
import { Widgets } from './Widgets'

/** The second slice is pulled out, so pass the one that needs attention there. */
const createDoughnut = (...slices: [label: string, value: number, colour: string][]) =>
  createPieChart({
    kind: 'doughnut',
    slices: slices.map(([label, value, colour], at) => ({ label, value, colour, isPulledOut: at === 1 })),
  })

/**
 * Returns two fields for each list: its length, and the list itself under the same name with "_data". A dashboard
 * component shows the length, and a click on it opens the list.
 */
const createCountAndListFields = (lists: Record<string, Row[]>) =>
  Object.fromEntries(
    Object.entries(lists).flatMap(([name, rows]) => [
      [name, rows.length],
      [`${name}_data`, rows],
    ]),
  )

const getStartDateIfMonthsSet = (months: NumberOrText) => (Number(months) ? getDateBefore(months) : undefined)

function excludeAssets(assets: Row[], excluded: Row[]): Row[] {
  const excludedIds = new Set(excluded.map(({ _ID }) => String(_ID)))
  return assets.filter(({ _ID }) => !excludedIds.has(String(_ID)))
}

async function loadAllAssets(host: WidgetHost, name: string) {
  const reply = await host.getReplyOrThrow<Row[]>(name, VantixService.getTotalAssetBySociety())
  if (!reply) return undefined
  const assets = getRowsOrThrow<Row>(reply.data ?? [])
  return { total_asset: parseAmount(reply.metadata?.count ?? assets.length), total_asset_data: assets }
}

function getStatusByClosedShare(closed: number, total: number) {
  if (!total) return { st: 3, msg: LANG.SYSTEM_STATUS_UNKNOWN, percent: 0 }
  const percent = Math.ceil(getPercentage(closed, total))
  const st = 1 + [30, 70].filter((limit) => percent > limit).length
  return { st, msg: insertValues(LANG.SYSTEM_STATUS_LINE, { percent, closed, total }), percent }
}

/** Creates a function that changes how many months a widget looks back, and then reloads the widget. */
const createMonthsSetter =
  (host: WidgetHost, widget: 2 | 3 | 4 | 5) =>
  (months: NumberOrText): Promise<void> => {
    host._component_data[`asset_kpi${widget}`].month_before = months
    return host.getWidgets(BreakdownWidgets)[`kpiAssetBreakdown${widget}`]()
  }

/** Widgets about broken assets. All requests of a widget have the same name, so a new call cancels the previous one. */
export class BreakdownWidgets extends Widgets {
  readonly openAssetData = openAssetData

  /** The percentage of assets with an open breakdown. */
  async kpiAssetBreakdown1(): Promise<void> {
    const chartId = 'kpiAssetBreakdown1'
    const componentData = this.host._component_data
    componentData.asset_kpi1 = { total_breakdown: 0, total_asset: 0, breakdown_percentage: 0 }
    const allAssets = await loadAllAssets(this.host, chartId)
    if (!allAssets) return
    Object.assign(componentData.asset_kpi1, {
      total_asset: allAssets.total_asset,
      asset_data: allAssets.total_asset_data,
    })
    const brokenAssets = await this.host.getListOrThrow<Row>(chartId, VantixService.getBreakdownAsset())
    if (!brokenAssets) return
    const percentage = Math.ceil(getPercentage(brokenAssets.length, allAssets.total_asset))
    Object.assign(componentData.asset_kpi1, { total_breakdown: brokenAssets.length, breakdown_data: brokenAssets })
    componentData.asset_kpi1.breakdown_percentage = percentage
    this.drawChart(
      chartId,
      createGauge({
        label: LANG.BREAKDOWN,
        value: percentage,
        bands: createGaugeBands([25, GREEN], [50, YELLOW], [100, RED]),
      }),
    )
  }

  /** The assets with more breakdowns than the limit that the person has set. */
  async kpiAssetBreakdown2(): Promise<void> {
    const chartId = 'kpiAssetBreakdown2'
    const figures = this.host._component_data.asset_kpi2
    Object.assign(figures, createCountAndListFields({ total_filter_breakdown: [], total_asset_breakdown: [] }), {
      total_all_breakdown: 0,
    })
    if (!figures.total_asset) {
      const allAssets = await loadAllAssets(this.host, chartId)
      if (!allAssets) return
      Object.assign(figures, allAssets)
    }
    const request = VantixService.getAssetsBreakdownCount(
      getStartDateIfMonthsSet(figures.month_before) ?? EARLIEST_DATE,
    )
    const rows = await this.host.getListOrThrow<{ asset: Row; breakdown_count: Amount }>(chartId, request)
    if (!rows) return
    const limit = parseAmount(figures.breakdown_morethan)
    const frequentlyBroken = rows
      .filter(({ breakdown_count }) => parseAmount(breakdown_count) > limit)
      .map(({ asset }) => asset)
    const working = figures.total_asset! - frequentlyBroken.length
    const lists = createCountAndListFields({
      total_filter_breakdown: frequentlyBroken,
      total_asset_breakdown: rows.map(({ asset }) => asset),
    })
    Object.assign(figures, lists, { working, total_all_breakdown: sumAmounts(rows.map((row) => row.breakdown_count)) })
    this.drawChart(
      chartId,
      createDoughnut([LANG.WORKING, working, GREEN], [LANG.BREAKDOWN, frequentlyBroken.length, RED]),
    )
  }

  /** The work orders of breakdowns, by status. */
  readonly kpiAssetBreakdown3 = this.createWidget({
    chartId: 'kpiAssetBreakdown3',
    prepare: () => {
      const figures = this.host._component_data.asset_kpi3
      Object.assign(figures, createCountAndListFields({ open: [], waiting: [], closed: [] }), { total: 0 })
      return getStartDateIfMonthsSet(figures.month_before) ?? EARLIEST_DATE
    },
    request: VantixService.getTotalBreakdownTimeline,
    handleReply: ({ data = [] }: ApiReply) => {
      const componentData = this.host._component_data
      const orders = getRowsOrThrow<{ Status?: string }>(data)
      const getGroupOrders = (group: StatusGroup) =>
        orders.filter(({ Status }) => getStatusGroup(componentData, Status) === group)
      const lists = { open: getGroupOrders('open'), waiting: getGroupOrders('hold'), closed: getGroupOrders('close') }
      Object.assign(componentData.asset_kpi3, createCountAndListFields(lists), { total: orders.length })
      return lists
    },
    createChart: ({ open, waiting, closed }) =>
      createDoughnut(
        [LANG.OPEN, open.length, RED],
        [LANG.WAITING, waiting.length, ORANGE],
        [LANG.CLOSED, closed.length, GREEN],
      ),
  })

  /** The percentage of work orders that are closed. */
  readonly kpiAssetBreakdown4 = this.createWidget({
    chartId: 'kpiAssetBreakdown4',
    prepare: () => {
      const figures = this.host._component_data.asset_kpi4
      const summary = { st: 1, msg: LANG.FETCHING_SUMMARY, percent: 0 }
      Object.assign(figures, { stats: {}, total_wo: 0, closed_wo: 0, summary })
      return getStartDateIfMonthsSet(figures.month_before)
    },
    request: (from) => VantixService.getWoStats(from),
    handleReply: ({ data = [] }: ApiReply) => {
      const componentData = this.host._component_data
      const stats = getRowsOrThrow<StatusRow>(data)
      const total_wo = sumAmounts(stats.map(({ count }) => count))
      const closed_wo = sumAmounts(
        stats.map(({ Status, count }) => (getStatusGroup(componentData, Status) === 'close' ? count : 0)),
      )
      const summary = getStatusByClosedShare(closed_wo, total_wo)
      Object.assign(componentData.asset_kpi4, { stats, total_wo, closed_wo, summary })
      return summary.percent
    },
    createChart: (value) => createGauge({ value, bands: createGaugeBands([30, RED], [70, YELLOW], [100, GREEN]) }),
  })

  /** Counts the assets in three groups: working, with a work order in the last months, and with an open breakdown. */
  async kpiAssetBreakdown5(): Promise<void> {
    const chartId = 'kpiAssetBreakdown5'
    const figures = this.host._component_data.asset_kpi5
    Object.assign(
      figures,
      createCountAndListFields({ total_asset: [], normal_asset: [], exp_maintainance_asset: [], breakdown_assets: [] }),
    )
    const allAssets = await loadAllAssets(this.host, chartId)
    if (!allAssets) return
    Object.assign(figures, allAssets)
    const assetsWithOrders = await this.host.getListOrThrow<Row>(
      chartId,
      VantixService.getAssetWorkorder(getDateBefore(figures.month_before || 0)),
    )
    const brokenAssets =
      assetsWithOrders && (await this.host.getListOrThrow<Row>(chartId, VantixService.getBreakdownAsset()))
    if (!brokenAssets) return
    const dueAssets = excludeAssets(assetsWithOrders, brokenAssets)
    const workingAssets = excludeAssets(allAssets.total_asset_data, [...dueAssets, ...brokenAssets])
    Object.assign(
      figures,
      createCountAndListFields({
        normal_asset: workingAssets,
        exp_maintainance_asset: dueAssets,
        breakdown_assets: brokenAssets,
      }),
    )
    const chart = createDoughnut(
      [LANG.WORKING, workingAssets.length, GREEN],
      [LANG.DUE_FOR_MAINTENANCE, dueAssets.length, ORANGE],
      [LANG.NOT_WORKING, brokenAssets.length, RED],
    )
    this.drawChart(chartId, chart)
  }

  readonly kpiAssetBreakdown2SetMonthAndCall = createMonthsSetter(this.host, 2)
  readonly kpiAssetBreakdown3SetMonthAndCall = createMonthsSetter(this.host, 3)
  readonly kpiAssetBreakdown4SetMonthAndCall = createMonthsSetter(this.host, 4)
  readonly kpiAssetBreakdown5SetMonthAndCall = createMonthsSetter(this.host, 5)
}
