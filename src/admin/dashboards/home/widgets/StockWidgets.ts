import { getOwnSiteId } from '@/admin/services/AuthService'
import { VantixService } from '@/admin/services/VantixService'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { today } from '@/common/format/dates'
import { parseAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { shares } from './charts'
import { BLUE, GREEN, ORANGE, ranking, RED } from './figures'
import { LookUps, type Named } from './LookUps'
import { ago, BEGINNING, type Count } from './periods'
import { Widgets } from './Widgets'

const CATEGORY_COLOURS = [RED, BLUE, GREEN, ORANGE, '#B57BF7']

const ITEM_LISTS = new Map([
  ['available', VantixService.getAvailableItem],
  ['above max', VantixService.getAboveMaxStockItem],
  ['under threshold', VantixService.getUnderThresholdItem],
  ['out of stock', VantixService.getOutOfStockItem],
])

function stateSlices(counts: Record<string, Amount> = {}) {
  const states = new Map([
    ['available', { label: LANG.AVAILABLE, colour: GREEN }],
    ['max_stock', { label: LANG.ABOVE_MAX_STOCK, colour: BLUE }],
    ['under_threshold', { label: LANG.UNDER_THRESHOLD, colour: ORANGE }],
    ['out_of_stock', { label: LANG.OUT_OF_STOCK, colour: RED }],
  ])
  return Object.entries(counts).flatMap(([key, count]) =>
    states.has(key) ? { ...states.get(key)!, value: parseAmount(count) } : [],
  )
}

const nameOf = (record?: Named | null) => record?.Name ?? LANG.NOT_AVAILABLE_SHORT

/** The items in the site's warehouses. */
export class StockWidgets extends Widgets {
  activeItemCount: Count = 5
  upcomingExpiry: { duration?: Count } = {}
  expiryWarehouse: { wh?: Named } = {}
  selectedWarehouse: { wh?: Named } = {}
  availableWarehouses?: Named[]
  itemFilter = { Available: '' }
  availableItems?: object[]
  availabilityCount?: object
  expItemCount = 0

  /** By category, in one warehouse or in all. */
  readonly invItemDistribution = this.widget({
    id: 'invItemDistribution',
    period: (warehouse?: string) => {
      this.unasked(this.host.family(LookUps).getAllWarehouses())
      return warehouse
    },
    request: VantixService.getItemDistriution,
    rows: ({ data = [] }: ApiReply) =>
      getRowsOrThrow<{ category?: Named; item_count: Amount }>(data).map(({ category, item_count }, at) => ({
        label: nameOf(category),
        value: parseAmount(item_count),
        colour: CATEGORY_COLOURS[at],
      })),
    chart: (slices) => shares({ kind: 'doughnut', slices }),
  })

  readonly invActiveItem = this.widget({
    id: 'invActiveItem',
    request: () => VantixService.getMostActiveItem(this.activeItemCount),
    rows: ({ data = [] }: ApiReply) => getRowsOrThrow<{ item?: Named; issued: Amount }>(data),
    chart: (rows) =>
      ranking(
        LANG.ISSUED,
        rows.map(({ item, issued }) => [nameOf(item), parseAmount(issued)]),
      ),
  })

  readonly getItemStatus = this.widget({
    id: 'invStatusItem',
    request: () => VantixService.getItemStatus(this.selectedWarehouse.wh?.uuid ?? ''),
    rows: ({ data }: ApiReply<Record<string, Amount>[]>) => stateSlices(data?.[0]),
    chart: (slices) => shares({ kind: 'doughnut', slices }),
  })

  /** What expires within so many months; with "exp", what has expired. */
  readonly getItemUpcomingExpiry = this.widget({
    id: 'expItemCount',
    period: (duration: Count): [from: string, to: string] => {
      this.upcomingExpiry.duration = duration
      this.expItemCount = 0
      return duration === 'exp' ? [BEGINNING, today()] : [today(), ago(-duration)]
    },
    request: ([from, to]) => VantixService.getItemExpiryCount(from, to, this.expiryWarehouse.wh?.uuid ?? ''),
    rows: ({ data = [] }: ApiReply) => (this.expItemCount = getRowsOrThrow(data).length),
  })

  /** The expiry in the first warehouse. */
  async vantixUpcomingExpiryKpi(duration: Count): Promise<void> {
    const lookUps = this.host.family(LookUps)
    await lookUps.getAllWarehouses()
    this.expiryWarehouse.wh = lookUps.expWarehouses?.[0]
    if (this.expiryWarehouse.wh) await this.getItemUpcomingExpiry(duration)
  }

  async filterItemByAvialability(): Promise<void> {
    const request = ITEM_LISTS.get(this.itemFilter.Available)
    const items = request && (await this.host.fetchRows<object>('availableItems', request()))
    if (items) this.availableItems = items
  }

  /** The status of the items in the first warehouse. */
  async invStatusItem(): Promise<void> {
    const reply = await this.fetch('availableWarehouses', VantixService.getAllWarehouses())
    if (!reply) return
    this.availableWarehouses = getRowsOrThrow(reply.data ?? [])
    this.selectedWarehouse.wh = this.availableWarehouses[0]
    if (this.selectedWarehouse.wh) await this.getItemStatus()
  }

  /** The items that are under their threshold, and how many there are in each state. */
  async invItemList(): Promise<void> {
    const items = this.fetch('availableItems', VantixService.getUnderThresholdItem())
    const counts = this.fetch<object[]>('availabilityCount', VantixService.getItemsAvailailityCount())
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
