// This file is small and doesn't import the framework, so that the first requests are sent while the app is still
// loading.
import { hasRight } from '@/common/rights/hasRight'
import { getActiveSiteId } from '@/vantix/api/AuthService'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import { startPage } from '@/vantix/frame/startPage'
import { prefetchOwnWorkOrders } from '@/vantix/work-orders/list/firstPage'
import { setSiteInUrl } from './shell/siteUrl'

const user = startPage({ requestSettings: httpInterceptor, allowsGroundStaff: true, loadApp: () => import('./app') })
if (user) {
  setSiteInUrl()
  if (getActiveSiteId() && hasRight(user.permissions, 'PPM_WOV', 'R')) prefetchOwnWorkOrders()
}
