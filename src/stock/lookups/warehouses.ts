import { shallowRef, watch, type ShallowRef } from 'vue'
import { storedValue } from '@/common/session/stored'
import { appCache } from '@/common/society/appCache'
import type { Warehouse } from '@/vantix/records/stock'
import { WarehouseService } from '../api/WarehouseService'
import { toNodeChoice, NodeLookUp } from './NodeList'

export const storedWarehouse = storedValue<Warehouse>('warehouse')

export const warehouses = new NodeLookUp<Warehouse>('warehouses', WarehouseService.getAllWarehouseBySite, toNodeChoice)

export const activeWarehouses = () => warehouses.rows.filter(({ Active }) => Active)

/** Each window holds its own, so that a switch in another cannot send a half-written document elsewhere. */
function chosen(): ShallowRef<Warehouse | undefined> {
  if (!appCache.get('warehouse')) appCache.put('warehouse', shallowRef(storedWarehouse.get()))
  return appCache.get('warehouse')!
}

/** The one that the screens work on. Those behind the frame's check can count on it. */
export const defaultWarehouse = () => chosen().value

export function setDefaultWarehouse(warehouse: Warehouse | undefined): void {
  if (warehouse) storedWarehouse.set(warehouse)
  else storedWarehouse.remove()
  chosen().value = warehouse
}

/** In a controller's `start()`: `this.onEnd(onWarehouse(this.load))`. Runs now, and whenever another is chosen. */
export const onWarehouseChange = (run: (warehouse_id: string) => unknown): (() => void) =>
  watch(
    () => defaultWarehouse()?.uuid,
    (uuid) => uuid && run(uuid),
    { immediate: true },
  )

/** Reads the list anew. Where there is no default, or it has been deleted, the last active one takes its place. */
export async function loadWarehouses(): Promise<void> {
  await warehouses.reload()
  if (warehouses.failure) return
  setDefaultWarehouse(warehouses.findByUuid(defaultWarehouse()?.uuid) ?? activeWarehouses().at(-1))
}
