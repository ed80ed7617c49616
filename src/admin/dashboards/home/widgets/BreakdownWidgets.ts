import { VantixService } from '@/admin/services/VantixService'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { gauge, shares } from './charts'
import { groupOf } from './componentData'
import { bands, GREEN, ORANGE, percentOf, RED, YELLOW } from './figures'
import { openAssetData, type Row } from './listDialog'
import { ago, BEGINNING, type Count } from './periods'
import type { StatusGroup, StatusRow } from './statusResult'
import type { WidgetHost } from './WidgetHost'
import { Widgets } from './Widgets'

/** The second slice is pulled out, as the one that needs attention. */
const doughnut = (...slices: [label: string, value: number, colour: string][]) =>
  shares({
    kind: 'doughnut',
    slices: slices.map(([label, value, colour], at) => ({ label, value, colour, isPulledOut: at === 1 })),
  })

/** Markup shows a count, and opens the list of the same name with "_data". */
const counted = (lists: Record<string, Row[]>) =>
  Object.fromEntries(
    Object.entries(lists).flatMap(([name, rows]) => [
      [name, rows.length],
      [`${name}_data`, rows],
    ]),
  )

const since = (months: Count) => (Number(months) ? ago(months) : undefined)

function without(assets: Row[], others: Row[]): Row[] {
  const taken = new Set(others.map(({ _ID }) => String(_ID)))
  return assets.filter(({ _ID }) => !taken.has(String(_ID)))
}

async function allAssets(host: WidgetHost, name: string) {
  const reply = await host.fetch<Row[]>(name, VantixService.getTotalAssetBySociety())
  if (!reply) return undefined
  const assets = getRowsOrThrow<Row>(reply.data ?? [])
  return { total_asset: parseAmount(reply.metadata?.count ?? assets.length), total_asset_data: assets }
}

function systemStatus(closed: number, total: number) {
  if (!total) return { st: 3, msg: LANG.SYSTEM_STATUS_UNKNOWN, percent: 0 }
  const percent = Math.ceil(percentOf(closed, total))
  const st = 1 + [30, 70].filter((border) => percent > border).length
  return { st, msg: fill(LANG.SYSTEM_STATUS_LINE, { percent, closed, total }), percent }
}

/** Sets how many months a widget looks back, and runs it again. */
const settingMonths =
  (host: WidgetHost, widget: 2 | 3 | 4 | 5) =>
  (months: Count): Promise<void> => {
    host._component_data[`asset_kpi${widget}`].month_before = months
    return host.family(BreakdownWidgets)[`kpiAssetBreakdown${widget}`]()
  }

/** The assets that have broken down. A widget asks for each step under one name, so that a new run ends the last. */
export class BreakdownWidgets extends Widgets {
  readonly openAssetData = openAssetData

  /** The share of assets with an open breakdown. */
  async kpiAssetBreakdown1(): Promise<void> {
    const id = 'kpiAssetBreakdown1'
    const data = this.host._component_data
    data.asset_kpi1 = { total_breakdown: 0, total_asset: 0, breakdown_percentage: 0 }
    const all = await allAssets(this.host, id)
    if (!all) return
    Object.assign(data.asset_kpi1, { total_asset: all.total_asset, asset_data: all.total_asset_data })
    const broken = await this.host.fetchRows<Row>(id, VantixService.getBreakdownAsset())
    if (!broken) return
    const value = Math.ceil(percentOf(broken.length, all.total_asset))
    Object.assign(data.asset_kpi1, { total_breakdown: broken.length, breakdown_data: broken })
    data.asset_kpi1.breakdown_percentage = value
    this.draw(id, gauge({ label: LANG.BREAKDOWN, value, bands: bands([25, GREEN], [50, YELLOW], [100, RED]) }))
  }

  /** The assets that break down again and again. */
  async kpiAssetBreakdown2(): Promise<void> {
    const id = 'kpiAssetBreakdown2'
    const entry = this.host._component_data.asset_kpi2
    Object.assign(entry, counted({ total_filter_breakdown: [], total_asset_breakdown: [] }), { total_all_breakdown: 0 })
    if (!entry.total_asset) {
      const all = await allAssets(this.host, id)
      if (!all) return
      Object.assign(entry, all)
    }
    const request = VantixService.getAssetsBreakdownCount(since(entry.month_before) ?? BEGINNING)
    const rows = await this.host.fetchRows<{ asset: Row; breakdown_count: Amount }>(id, request)
    if (!rows) return
    const limit = parseAmount(entry.breakdown_morethan)
    const prone = rows.filter(({ breakdown_count }) => parseAmount(breakdown_count) > limit).map(({ asset }) => asset)
    const working = entry.total_asset! - prone.length
    const lists = counted({ total_filter_breakdown: prone, total_asset_breakdown: rows.map(({ asset }) => asset) })
    Object.assign(entry, lists, { working, total_all_breakdown: sumAmounts(rows.map((row) => row.breakdown_count)) })
    this.draw(id, doughnut([LANG.WORKING, working, GREEN], [LANG.BREAKDOWN, prone.length, RED]))
  }

  /** The breakdowns' work orders by status. */
  readonly kpiAssetBreakdown3 = this.widget({
    id: 'kpiAssetBreakdown3',
    period: () => {
      const entry = this.host._component_data.asset_kpi3
      Object.assign(entry, counted({ open: [], waiting: [], closed: [] }), { total: 0 })
      return since(entry.month_before) ?? BEGINNING
    },
    request: VantixService.getTotalBreakdownTimeline,
    rows: ({ data = [] }: ApiReply) => {
      const shared = this.host._component_data
      const orders = getRowsOrThrow<{ Status?: string }>(data)
      const of = (group: StatusGroup) => orders.filter(({ Status }) => groupOf(shared, Status) === group)
      const lists = { open: of('open'), waiting: of('hold'), closed: of('close') }
      Object.assign(shared.asset_kpi3, counted(lists), { total: orders.length })
      return lists
    },
    chart: ({ open, waiting, closed }) =>
      doughnut(
        [LANG.OPEN, open.length, RED],
        [LANG.WAITING, waiting.length, ORANGE],
        [LANG.CLOSED, closed.length, GREEN],
      ),
  })

  /** The share of all work orders that is closed. */
  readonly kpiAssetBreakdown4 = this.widget({
    id: 'kpiAssetBreakdown4',
    period: () => {
      const entry = this.host._component_data.asset_kpi4
      const summary = { st: 1, msg: LANG.FETCHING_SUMMARY, percent: 0 }
      Object.assign(entry, { stats: {}, total_wo: 0, closed_wo: 0, summary })
      return since(entry.month_before)
    },
    request: (from) => VantixService.getWoStats(from),
    rows: ({ data = [] }: ApiReply) => {
      const shared = this.host._component_data
      const stats = getRowsOrThrow<StatusRow>(data)
      const total_wo = sumAmounts(stats.map(({ count }) => count))
      const closed_wo = sumAmounts(stats.map(({ Status, count }) => (groupOf(shared, Status) === 'close' ? count : 0)))
      const summary = systemStatus(closed_wo, total_wo)
      Object.assign(shared.asset_kpi4, { stats, total_wo, closed_wo, summary })
      return summary.percent
    },
    chart: (value) => gauge({ value, bands: bands([30, RED], [70, YELLOW], [100, GREEN]) }),
  })

  /** The assets that work, that have had work orders of late, and that are down. */
  async kpiAssetBreakdown5(): Promise<void> {
    const id = 'kpiAssetBreakdown5'
    const entry = this.host._component_data.asset_kpi5
    Object.assign(
      entry,
      counted({ total_asset: [], normal_asset: [], exp_maintainance_asset: [], breakdown_assets: [] }),
    )
    const all = await allAssets(this.host, id)
    if (!all) return
    Object.assign(entry, all)
    const serviced = await this.host.fetchRows<Row>(id, VantixService.getAssetWorkorder(ago(entry.month_before || 0)))
    const down = serviced && (await this.host.fetchRows<Row>(id, VantixService.getBreakdownAsset()))
    if (!down) return
    const due = without(serviced, down)
    const normal = without(all.total_asset_data, [...due, ...down])
    Object.assign(entry, counted({ normal_asset: normal, exp_maintainance_asset: due, breakdown_assets: down }))
    const chart = doughnut(
      [LANG.WORKING, normal.length, GREEN],
      [LANG.DUE_FOR_MAINTENANCE, due.length, ORANGE],
      [LANG.NOT_WORKING, down.length, RED],
    )
    this.draw(id, chart)
  }

  readonly kpiAssetBreakdown2SetMonthAndCall = settingMonths(this.host, 2)
  readonly kpiAssetBreakdown3SetMonthAndCall = settingMonths(this.host, 3)
  readonly kpiAssetBreakdown4SetMonthAndCall = settingMonths(this.host, 4)
  readonly kpiAssetBreakdown5SetMonthAndCall = settingMonths(this.host, 5)
}
