import { LANG } from '@/common/language/texts'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { askAndStore } from '@/vantix/frame/askAndStore'
import type { Warehouse } from '@/vantix/records/stock'
import { WarehouseService } from '../api/WarehouseService'
import { loadWarehouses } from '../lookups/warehouses'

export const warehouseFields = ({ Name, Address, Description }: Partial<Warehouse> = {}) =>
  ({
    Name: { type: 'text', label: LANG.NAME, needed: true, value: Name },
    Address: { type: 'lines', label: LANG.ADDRESS, value: Address },
    Description: { type: 'lines', label: LANG.DESCRIPTION, value: Description },
  }) satisfies Fields

export type WarehouseForm = Answers<ReturnType<typeof warehouseFields>>

export const createOrUpdateWarehouse = (form: WarehouseForm, warehouse?: Warehouse) =>
  warehouse
    ? WarehouseService.updateWarehouse({ ...warehouse, ...form })
    : WarehouseService.addWarehouse({ ...form, Active: true })

/** The dialog of a new warehouse, or of the given one. Answers the stored record, once the list has it. */
export async function addWarehouse(warehouse?: Warehouse): Promise<Warehouse | undefined> {
  const heading = warehouse?.Name ?? LANG.NEW_WAREHOUSE
  const fields = warehouseFields(warehouse)
  const stored = await askAndStore({ heading, fields }, (form) => createOrUpdateWarehouse(form, warehouse))
  if (stored) await loadWarehouses()
  return stored
}
