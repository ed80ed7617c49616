import { ownSite } from '@/admin/services/AuthService'
import { VantixService } from '@/admin/services/VantixService'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { rowsOrThrow } from '@/common/http/reply'
import type { Named } from './LookUps'
import type { Count } from './periods'
import { Widgets } from './Widgets'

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

  /** The status of the items in the first warehouse. */
  async invStatusItem(): Promise<void> {
    const reply = await this.fetch('availableWarehouses', VantixService.getAllWarehouses())
    if (!reply) return
    this.availableWarehouses = rowsOrThrow(reply.data ?? [])
    this.selectedWarehouse.wh = this.availableWarehouses[0]
    if (this.selectedWarehouse.wh) await this.host.run('getItemStatus')
  }

  /** The items that are under their threshold, and how many there are in each state. */
  async invItemList(): Promise<void> {
    const items = this.fetch('availableItems', VantixService.getUnderThresholdItem())
    const counts = this.fetch<object[]>('availabilityCount', VantixService.getItemsAvailailityCount())
    await Promise.all([
      items.then((reply) => reply && (this.availableItems = rowsOrThrow(reply.data ?? []))),
      counts.then((reply) => reply && (this.availabilityCount = reply.data?.[0])),
    ])
  }

  invItemDistributionItemListExport(warehouse?: string): void {
    const query = { warehouse_uuid: warehouse || undefined, site_id: ownSite() }
    openWithSession(`${DataService.getVantixURL()}/export/items`, query)
  }
}
