import { LANG } from '@/common/language/texts'
import { laidOver } from '@/common/screen/laidOver'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { askAndStore } from '@/vantix/frame/askAndStore'
import type { Warehouse } from '@/vantix/records/stock'
import { WarehouseService } from '../api/WarehouseService'
import { warehouses } from '../lookups/warehouses'

export const warehouseFields = ({ Name, Address, Description }: Partial<Warehouse> = {}) =>
  ({
    Name: { type: 'text', label: LANG.NAME, needed: true, value: Name },
    Address: { type: 'lines', label: LANG.ADDRESS, value: Address },
    Description: { type: 'lines', label: LANG.DESCRIPTION, value: Description },
  }) satisfies Fields

export type WarehouseForm = Answers<ReturnType<typeof warehouseFields>>

export async function createOrUpdateWarehouse(form: WarehouseForm, warehouse?: Warehouse) {
  if (!warehouse) return WarehouseService.addWarehouse({ ...form, Active: true })
  const now = await warehouses.current(warehouse)
  return WarehouseService.updateWarehouse(laidOver(now, warehouse, { ...warehouse, ...form }))
}

/** The dialog of a new warehouse, or of the given one. Answers the stored record, once `thenRead` is done. */
export function addWarehouse(warehouse?: Warehouse, thenRead?: () => Promise<unknown>): Promise<Warehouse | undefined> {
  const heading = warehouse?.Name ?? LANG.NEW_WAREHOUSE
  const fields = warehouseFields(warehouse)
  return askAndStore({ heading, fields }, (form) => createOrUpdateWarehouse(form, warehouse), thenRead)
}
