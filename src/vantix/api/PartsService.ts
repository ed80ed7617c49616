import type { ByUuid, Change } from '@/vantix/records/node'
import type { Part, WoOrder, WoOrderItem, WoPart } from '@/vantix/records/procurement'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'

type OfWo = { wo_uuid: string }
type OfPo = { po_uuid: string }

export const PartsService = maintenanceService({
  getAllParts: get<Part[]>('v3/parts', 'site_uuid'),
  addPartToWo: post<WoPart, Partial<Part> & OfWo>('v3/wo/part'),
  addItemToPo: post<WoOrderItem, Partial<Part> & OfPo>('v3/po/item'),
  getPartsAssociatedWithWo: get<WoPart[], OfWo>('v3/wo/parts'),
  /** These two take a work order's part or an order's item, whole. */
  updateAssocPart: put<unknown, ByUuid>('v3/part'),
  deletePart: deleteCall<unknown, ByUuid>('v3/part'),
})

export const WoOrderService = maintenanceService({
  createPO: post<WoOrder, OfWo>('v3/po', 'created_by'),
  updatePo: put<unknown, Change<WoOrder>>('v3/po'),
  getPoByWo: get<WoOrder[], OfWo>('v3/po/wo'),
  deletePo: deleteCall<unknown, WoOrder>('v3/po'),
  getPartsByPo: get<WoOrderItem[], OfPo>('v3/po/parts'),
})
