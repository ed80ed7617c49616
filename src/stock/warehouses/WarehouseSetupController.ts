import { sumAmounts } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { isSavedReply } from '@/vantix/frame/askAndStore'
import { warningDelete } from '@/vantix/frame/warningDelete'
import type { Warehouse } from '@/vantix/records/stock'
import { ItemService } from '../api/ItemService'
import { WarehouseService } from '../api/WarehouseService'
import type { Availability } from '../records/item'
import { loadWarehouses, setDefaultWarehouse, warehouses } from '../lookups/warehouses'

export class WarehouseSetupController extends Controller {
  private wantsSeveral = false

  constructor(private readonly go: (path: string) => unknown) {
    super()
  }

  override start(): void {
    void loadWarehouses()
  }

  /** The setting for several warehouses cannot be switched off while there is more than one. */
  get disable_multi_btn(): boolean {
    return warehouses.rows.length > 1
  }

  get multi_warehouse(): boolean {
    return this.wantsSeveral || this.disable_multi_btn
  }

  set multi_warehouse(enabled: boolean) {
    this.wantsSeveral = enabled
  }

  activateWarehouse(warehouse: Warehouse): Promise<void> {
    return this.setActive(warehouse, true)
  }

  deactivateWarehouse(warehouse: Warehouse): Promise<void> {
    return this.setActive(warehouse, false)
  }

  async deleteWarehouse(warehouse: Warehouse): Promise<void> {
    if (!(await warningDelete(warehouse))) return
    await this.change(
      warehouse,
      () => WarehouseService.deleteWarehouse(warehouse),
      () => this.isEmpty(warehouse),
    )
  }

  /** What a deleted warehouse holds can be neither issued nor moved. */
  private async isEmpty({ uuid, Name }: Warehouse): Promise<boolean> {
    const asked = ItemService.getItemsAvailailityCountByWarehouse({ warehouse_id: uuid }, { isSilent: true })
    const [{ available, max_stock, under_threshold } = {}] = getRowsOrThrow<Partial<Availability>>(await asked)
    return validateForm([
      [sumAmounts([available, max_stock, under_threshold]), fill(LANG.WAREHOUSE_HOLDS_STOCK, { name: Name })],
    ])
  }

  updateDefaultWarehouse(warehouse: Warehouse): void {
    if (!warehouse.Active) return
    setDefaultWarehouse(warehouse)
    this.go('/items')
  }

  private setActive(warehouse: Warehouse, Active: boolean): Promise<void> {
    const write = async () => WarehouseService.updateWarehouse({ ...(await warehouses.current(warehouse)), Active })
    return this.change(warehouse, write)
  }

  private async change(
    { uuid }: Warehouse,
    request: () => Promise<ApiReply>,
    first?: () => Promise<boolean>,
  ): Promise<void> {
    if (await this.sendWrite(uuid, request, { isAccepted: isSavedReply, isRepeatable: true, beforeRequest: first }))
      await loadWarehouses()
  }
}
