import type { WithUuid, Change } from '@/vantix/records/node'
import type { Part, PurchaseOrder, PurchaseOrderItem, WorkOrderPart } from '@/vantix/records/procurement'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'

type WorkOrderRef = { wo_uuid: string }
type PurchaseOrderRef = { po_uuid: string }

export const PartsService = createMaintenanceService({
  getAllParts: get<Part[]>('v3/parts', 'site_uuid'),
  addPartToWo: post<WorkOrderPart, Partial<Part> & WorkOrderRef>('v3/wo/part'),
  addItemToPo: post<PurchaseOrderItem, Partial<Part> & PurchaseOrderRef>('v3/po/item'),
  getPartsAssociatedWithWo: get<WorkOrderPart[], WorkOrderRef>('v3/wo/parts'),
  /** `updateAssocPart` and `deletePart` also accept an item of a purchase order. Both need the whole record. */
  updateAssocPart: put<unknown, WithUuid>('v3/part'),
  deletePart: deleteCall<unknown, WithUuid>('v3/part'),
})

export const WorkOrderPurchaseService = createMaintenanceService({
  createPO: post<PurchaseOrder, WorkOrderRef>('v3/po', 'created_by'),
  updatePo: put<unknown, Change<PurchaseOrder>>('v3/po'),
  getPoByWo: get<PurchaseOrder[], WorkOrderRef>('v3/po/wo'),
  deletePo: deleteCall<unknown, PurchaseOrder>('v3/po'),
  getPartsByPo: get<PurchaseOrderItem[], PurchaseOrderRef>('v3/po/parts'),
})
