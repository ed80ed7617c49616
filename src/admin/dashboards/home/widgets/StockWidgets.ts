import { getOwnSiteId } from '@/admin/services/AuthService'
import { VantixService } from '@/admin/services/VantixService'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { today } from '@/common/format/dates'
import { parseAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { createPieChart } from './charts'
import { BLUE, GREEN, ORANGE, createColumnChart, RED } from './chartHelpers'
import { LookUps, type NamedRecord } from './LookUps'
import { getDateBefore, EARLIEST_DATE, type NumberOrText } from './periods'
import { Widgets } from './Widgets'

const CATEGORY_COLOURS = [RED, BLUE, GREEN, ORANGE, '#B57BF7']

const ITEM_REQUESTS = new Map([
  ['available', VantixService.getAvailableItem],
  ['above max', VantixService.getAboveMaxStockItem],
  ['under threshold', VantixService.getUnderThresholdItem],
  ['out of stock', VantixService.getOutOfStockItem],
])

function createStockStateSlices(counts: Record<string, Amount> = {}) {
  const slicesByState = new Map([
    ['available', { label: LANG.AVAILABLE, colour: GREEN }],
    ['max_stock', { label: LANG.ABOVE_MAX_STOCK, colour: BLUE }],
    ['under_threshold', { label: LANG.UNDER_THRESHOLD, colour: ORANGE }],
    ['out_of_stock', { label: LANG.OUT_OF_STOCK, colour: RED }],
  ])
  return Object.entries(counts).flatMap(([key, count]) =>
    slicesByState.has(key) ? { ...slicesByState.get(key)!, value: parseAmount(count) } : [],
  )
}

const getName = (record?: NamedRecord | null) => record?.Name ?? LANG.NOT_AVAILABLE_SHORT

export class StockWidgets extends Widgets {
  activeItemCount: NumberOrText = 5
  upcomingExpiry: { duration?: NumberOrText } = {}
  expiryWarehouse: { wh?: NamedRecord } = {}
  selectedWarehouse: { wh?: NamedRecord } = {}
  availableWarehouses?: NamedRecord[]
  itemFilter = { Available: '' }
  availableItems?: object[]
  availabilityCount?: object
  expItemCount = 0

  /** The number of items by category, in one warehouse or in all. */
  readonly invItemDistribution = this.createWidget({
    chartId: 'invItemDistribution',
    prepare: (warehouse?: string) => {
      this.loadInBackground(this.host.getWidgets(LookUps).getAllWarehouses())
      return warehouse
    },
    request: VantixService.getItemDistriution,
    handleReply: ({ data = [] }: ApiReply) =>
      getRowsOrThrow<{ category?: NamedRecord; item_count: Amount }>(data).map(({ category, item_count }, at) => ({
        label: getName(category),
        value: parseAmount(item_count),
        colour: CATEGORY_COLOURS[at],
      })),
    createChart: (slices) => createPieChart({ kind: 'doughnut', slices }),
  })

  readonly invActiveItem = this.createWidget({
    chartId: 'invActiveItem',
    request: () => VantixService.getMostActiveItem(this.activeItemCount),
    handleReply: ({ data = [] }: ApiReply) => getRowsOrThrow<{ item?: NamedRecord; issued: Amount }>(data),
    createChart: (rows) =>
      createColumnChart(
        LANG.ISSUED,
        rows.map(({ item, issued }) => [getName(item), parseAmount(issued)]),
      ),
  })

  readonly getItemStatus = this.createWidget({
    chartId: 'invStatusItem',
    request: () => VantixService.getItemStatus(this.selectedWarehouse.wh?.uuid ?? ''),
    handleReply: ({ data }: ApiReply<Record<string, Amount>[]>) => createStockStateSlices(data?.[0]),
    createChart: (slices) => createPieChart({ kind: 'doughnut', slices }),
  })

  /** Counts the items that expire within `duration` months, or with "exp" those that have already expired. */
  readonly getItemUpcomingExpiry = this.createWidget({
    chartId: 'expItemCount',
    prepare: (duration: NumberOrText): [from: string, to: string] => {
      this.upcomingExpiry.duration = duration
      this.expItemCount = 0
      return duration === 'exp' ? [EARLIEST_DATE, today()] : [today(), getDateBefore(-duration)]
    },
    request: ([from, to]) => VantixService.getItemExpiryCount(from, to, this.expiryWarehouse.wh?.uuid ?? ''),
    handleReply: ({ data = [] }: ApiReply) => (this.expItemCount = getRowsOrThrow(data).length),
  })

  /** Selects the first warehouse and counts its expiring items. The person can then select another warehouse. */
  async vantixUpcomingExpiryKpi(duration: NumberOrText): Promise<void> {
    const lookUps = this.host.getWidgets(LookUps)
    await lookUps.getAllWarehouses()
    this.expiryWarehouse.wh = lookUps.expWarehouses?.[0]
    if (this.expiryWarehouse.wh) await this.getItemUpcomingExpiry(duration)
  }

  async filterItemByAvialability(): Promise<void> {
    const request = ITEM_REQUESTS.get(this.itemFilter.Available)
    const items = request && (await this.host.getListOrThrow<object>('availableItems', request()))
    if (items) this.availableItems = items
  }

  async invStatusItem(): Promise<void> {
    const reply = await this.getReplyOrThrow('availableWarehouses', VantixService.getAllWarehouses())
    if (!reply) return
    this.availableWarehouses = getRowsOrThrow(reply.data ?? [])
    this.selectedWarehouse.wh = this.availableWarehouses[0]
    if (this.selectedWarehouse.wh) await this.getItemStatus()
  }

  /** Loads the items whose stock is below their threshold, and the number of items by availability. */
  async invItemList(): Promise<void> {
    const items = this.getReplyOrThrow('availableItems', VantixService.getUnderThresholdItem())
    const counts = this.getReplyOrThrow<object[]>('availabilityCount', VantixService.getItemsAvailailityCount())
    await Promise.all([
      items.then((reply) => reply && (this.availableItems = getRowsOrThrow(reply.data ?? []))),
      counts.then((reply) => reply && (this.availabilityCount = reply.data?.[0])),
    ])
  }

  invItemDistributionItemListExport(warehouse?: string): void {
    const query = { warehouse_uuid: warehouse || undefined, site_id: getOwnSiteId() }
    openWithSession(`${DataService.getVantixURL()}/export/items`, query)
  }
}
