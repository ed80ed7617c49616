import { LAKEVIEW } from '@demo/accounts/people'
import type { Role } from '@/common/session/sessionRecord'
import { demo, signIn } from '@/common/testing/harness'
import { SiteService } from '@/vantix/api/SiteService'
import { loadSite } from '@/vantix/frame/loadSite'
import { openPage } from '@/vantix/frame/testing/openPage'
import { removeUnsentEntries } from '@/vantix/frame/unsent'
import type { WorkOrder } from '@/vantix/records/workOrder'

/** Signs in with this role and opens a maintenance page of the demo site. */
export async function openSiteAs(role: Role): Promise<void> {
  const address = `vantix/index.html#!/site/${LAKEVIEW}/work-order`
  removeUnsentEntries()
  signIn(role)
  openPage(address)
  openPage(address, (await SiteService.getLinkedSite()).data)
  await loadSite()
}

/** Returns the record in the demo service. Tests change it to imitate a change by another person. */
export const getStoredWorkOrder = (name: string) => demo.site.graph.getByName('WORKORDER', name) as unknown as WorkOrder
