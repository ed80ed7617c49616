import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { setPageRequestSettings } from '@/common/http/request'
import { openAddress, demo, signIn } from '@/common/testing/harness'
import { storedOwnSite } from '@/vantix/api/AuthService'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import type { Warehouse } from '@/vantix/records/stock'
import { setDefaultWarehouse } from '../lookups/warehouses'

/** A record of the demo site: `named('ITEM', 'V-belt B52')`. */
export const named = (label: string, name: string) => demo.site.graph.named(label, name)

/** A first visit, on which nothing is stored but the session. */
export function openApp(app: 'stock' | 'purchase' = 'stock', permissions?: string[]) {
  const user = signIn('admin', permissions && { permissions })
  openAddress(`${app}/index.html#!/`)
  setPageRequestSettings(httpInterceptor)
  return user
}

/** A page whose start is over, with the main store as its warehouse. */
export function openStockPage(app: 'stock' | 'purchase' = 'stock', permissions?: string[]) {
  const user = openApp(app, permissions)
  storedOwnSite.set({ uuid: LAKEVIEW_UUID, site_id: user.societyId })
  setDefaultWarehouse({ ...named('WAREHOUSE', 'Main store') } as unknown as Warehouse)
  return user
}
