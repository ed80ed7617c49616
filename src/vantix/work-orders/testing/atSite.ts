import { LAKEVIEW } from '@demo/accounts/people'
import type { Role } from '@/common/session/sessionRecord'
import { demo, signIn } from '@/common/testing/harness'
import { SiteService } from '@/vantix/api/SiteService'
import { loadSite } from '@/vantix/frame/loadSite'
import { openPage } from '@/vantix/frame/testing/openPage'
import { removeUnsent } from '@/vantix/frame/unsent'
import type { WorkOrder } from '@/vantix/records/workOrder'

/** A maintenance page of the demo site, started. */
export async function openSiteAs(role: Role): Promise<void> {
  const address = `vantix/index.html#!/site/${LAKEVIEW}/work-order`
  removeUnsent()
  signIn(role)
  openPage(address)
  openPage(address, (await SiteService.getLinkedSite()).data)
  await loadSite()
}

/** The service's own record: a change to it is a change by somebody else. */
export const getStoredWorkOrder = (name: string) => demo.site.graph.named('WORKORDER', name) as unknown as WorkOrder
