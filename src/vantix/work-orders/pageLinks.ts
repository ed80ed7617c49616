import { encodedPath } from '@/common/http/address'
import { settings } from '@/common/settings'
import { getActiveSiteId } from '../api/AuthService'
import type { WorkOrder } from '../records/workOrder'

type NumberedWorkOrder = Pick<WorkOrder, 'Sequence No'>

/** The address contains the site, because two sites may use the same work order number. */
export const getWorkOrderPageAddress = (wo: NumberedWorkOrder) =>
  settings.PPM_UI_URI + encodedPath`#!/site/${getActiveSiteId() ?? ''}/wo/${wo['Sequence No']}`

export const getListPageAddress = () => settings.PPM_UI_URI + encodedPath`#!/site/${getActiveSiteId() ?? ''}/work-order`

export const openWorkOrderPage = (wo: NumberedWorkOrder) =>
  void window.open(getWorkOrderPageAddress(wo), '_blank', 'noopener')

export const printWorkOrder = (wo: NumberedWorkOrder) =>
  void window.open(`${getWorkOrderPageAddress(wo)}?print=true`, 'none', 'noopener')
