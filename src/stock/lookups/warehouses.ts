import { shallowRef, watch, type ShallowRef } from 'vue'
import { createStoredValue } from '@/common/session/storedValue'
import { appCache } from '@/common/society/appCache'
import type { Warehouse } from '@/vantix/records/stock'
import { WarehouseService } from '../api/WarehouseService'
import { toRecordChoice, ChoiceList } from './ChoiceList'

export const storedWarehouse = createStoredValue<Warehouse>('warehouse')

export const warehouses = new ChoiceList<Warehouse>(
  'warehouses',
  WarehouseService.getAllWarehouseBySite,
  toRecordChoice,
)

export const activeWarehouses = () => warehouses.rows.filter(({ Active }) => Active)

/** Each browser window has its own default warehouse, so that a change in one doesn't affect forms in another. */
function getDefaultWarehouseRef(): ShallowRef<Warehouse | undefined> {
  if (!appCache.get('warehouse')) appCache.put('warehouse', shallowRef(storedWarehouse.get()))
  return appCache.get('warehouse')!
}

/** The warehouse that the screens work on. It is always set on the screens that need one. */
export const defaultWarehouse = () => getDefaultWarehouseRef().value

export function setDefaultWarehouse(warehouse: Warehouse | undefined): void {
  if (warehouse) storedWarehouse.set(warehouse)
  else storedWarehouse.remove()
  getDefaultWarehouseRef().value = warehouse
}

/**
 * Calls `callback` at once, and again whenever a different default warehouse is chosen. In a controller's `start()`:
 * `this.onEnd(watchDefaultWarehouse(this.load))`.
 */
export const watchDefaultWarehouse = (callback: (warehouse_id: string) => unknown): (() => void) =>
  watch(
    () => defaultWarehouse()?.uuid,
    (uuid) => uuid && callback(uuid),
    { immediate: true },
  )

/** If the default warehouse is missing or deleted, the last in the list of active warehouses becomes the default. */
export async function loadWarehousesAndSetDefault(): Promise<void> {
  await warehouses.reload()
  if (warehouses.failure) return
  setDefaultWarehouse(warehouses.findByUuid(defaultWarehouse()?.uuid) ?? activeWarehouses().at(-1))
}
