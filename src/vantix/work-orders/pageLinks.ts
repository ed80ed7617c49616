import { at } from '@/common/http/address'
import { settings } from '@/common/settings'
import { activeSiteId } from '../api/AuthService'
import type { WorkOrder } from '../records/workOrder'

type Numbered = Pick<WorkOrder, 'Sequence No'>

/** With the site, since each site counts for itself. */
export const pageOf = (wo: Numbered) =>
  settings.PPM_UI_URI + at`#!/site/${activeSiteId() ?? ''}/wo/${wo['Sequence No']}`

export const listPage = () => settings.PPM_UI_URI + at`#!/site/${activeSiteId() ?? ''}/work-order`

export const openWorkOrderPage = (wo: Numbered) => void window.open(pageOf(wo), '_blank', 'noopener')

export const printWorkOrder = (wo: Numbered) => void window.open(`${pageOf(wo)}?print=true`, 'none', 'noopener')
