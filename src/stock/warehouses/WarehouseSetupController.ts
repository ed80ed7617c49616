import { sumAmounts } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { isSavedReply } from '@/vantix/frame/askAndSave'
import { warningDelete } from '@/vantix/frame/warningDelete'
import type { Warehouse } from '@/vantix/records/stock'
import { ItemService } from '../api/ItemService'
import { WarehouseService } from '../api/WarehouseService'
import type { AvailabilityCounts } from '../records/item'
import { loadWarehousesAndSetDefault, setDefaultWarehouse, warehouses } from '../lookups/warehouses'

export class WarehouseSetupController extends Controller {
  private isMultiWarehouseChosen = false

  constructor(private readonly goTo: (path: string) => unknown) {
    super()
  }

  override start(): void {
    void loadWarehousesAndSetDefault()
  }

  /** The setting for several warehouses cannot be switched off while there is more than one. */
  get disable_multi_btn(): boolean {
    return warehouses.rows.length > 1
  }

  get multi_warehouse(): boolean {
    return this.isMultiWarehouseChosen || this.disable_multi_btn
  }

  set multi_warehouse(enabled: boolean) {
    this.isMultiWarehouseChosen = enabled
  }

  activateWarehouse(warehouse: Warehouse): Promise<void> {
    return this.setActive(warehouse, true)
  }

  deactivateWarehouse(warehouse: Warehouse): Promise<void> {
    return this.setActive(warehouse, false)
  }

  async deleteWarehouse(warehouse: Warehouse): Promise<void> {
    if (!(await warningDelete(warehouse))) return
    await this.sendAndReload(
      warehouse,
      () => WarehouseService.deleteWarehouse(warehouse),
      () => this.validateHoldsNoStock(warehouse),
    )
  }

  /** Goods in a deleted warehouse could be neither issued nor moved, so only an empty warehouse can be deleted. */
  private async validateHoldsNoStock({ uuid, Name }: Warehouse): Promise<boolean> {
    const request = ItemService.getItemsAvailailityCountByWarehouse({ warehouse_id: uuid }, { isSilent: true })
    const [{ available, max_stock, under_threshold } = {}] = getRowsOrThrow<Partial<AvailabilityCounts>>(await request)
    return validateForm([
      [sumAmounts([available, max_stock, under_threshold]), insertValues(LANG.WAREHOUSE_HOLDS_STOCK, { name: Name })],
    ])
  }

  updateDefaultWarehouse(warehouse: Warehouse): void {
    if (!warehouse.Active) return
    setDefaultWarehouse(warehouse)
    this.goTo('/items')
  }

  private setActive(warehouse: Warehouse, Active: boolean): Promise<void> {
    const write = async () =>
      WarehouseService.updateWarehouse({ ...(await warehouses.loadCurrentVersion(warehouse)), Active })
    return this.sendAndReload(warehouse, write)
  }

  private async sendAndReload(
    { uuid }: Warehouse,
    request: () => Promise<ApiReply>,
    beforeRequest?: () => Promise<boolean>,
  ): Promise<void> {
    if (
      await this.sendWrite(uuid, request, {
        isAccepted: isSavedReply,
        isRepeatable: true,
        beforeRequest,
      })
    )
      await loadWarehousesAndSetDefault()
  }
}
