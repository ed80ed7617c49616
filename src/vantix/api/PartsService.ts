import type { ByUuid, Change } from '@/vantix/records/node'
import type { Part, WoOrder, WoOrderItem, WoPart } from '@/vantix/records/procurement'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'

type WorkOrderRef = { wo_uuid: string }
type PurchaseOrderRef = { po_uuid: string }

export const PartsService = createMaintenanceService({
  getAllParts: get<Part[]>('v3/parts', 'site_uuid'),
  addPartToWo: post<WoPart, Partial<Part> & WorkOrderRef>('v3/wo/part'),
  addItemToPo: post<WoOrderItem, Partial<Part> & PurchaseOrderRef>('v3/po/item'),
  getPartsAssociatedWithWo: get<WoPart[], WorkOrderRef>('v3/wo/parts'),
  /** `updateAssocPart` and `deletePart` also accept an item of a purchase order. Both need the whole record. */
  updateAssocPart: put<unknown, ByUuid>('v3/part'),
  deletePart: deleteCall<unknown, ByUuid>('v3/part'),
})

export const WorkOrderPurchaseService = createMaintenanceService({
  createPO: post<WoOrder, WorkOrderRef>('v3/po', 'created_by'),
  updatePo: put<unknown, Change<WoOrder>>('v3/po'),
  getPoByWo: get<WoOrder[], WorkOrderRef>('v3/po/wo'),
  deletePo: deleteCall<unknown, WoOrder>('v3/po'),
  getPartsByPo: get<WoOrderItem[], PurchaseOrderRef>('v3/po/parts'),
})
