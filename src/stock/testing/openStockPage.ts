import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { setPageRequestSettings } from '@/common/http/request'
import { openAddress, demo, signIn } from '@/common/testing/harness'
import { storedOwnSocietySite } from '@/vantix/api/AuthService'
import { httpInterceptor } from '@/vantix/frame/httpInterceptor'
import type { Warehouse } from '@/vantix/records/stock'
import { setDefaultWarehouse } from '../lookups/warehouses'

/** Returns a record of the demo site, for example `getDemoRecord('ITEM', 'V-belt B52')`. */
export const getDemoRecord = (label: string, name: string) => demo.site.graph.getByName(label, name)

/** Opens an app for the first time: the browser has stored nothing but the session. */
export function openApp(app: 'stock' | 'purchase' = 'stock', permissions?: string[]) {
  const user = signIn('admin', permissions && { permissions })
  openAddress(`${app}/index.html#!/`)
  setPageRequestSettings(httpInterceptor)
  return user
}

/** Opens an app whose site is already known, with "Main store" as the default warehouse. */
export function openStockPage(app: 'stock' | 'purchase' = 'stock', permissions?: string[]) {
  const user = openApp(app, permissions)
  storedOwnSocietySite.set({ uuid: LAKEVIEW_UUID, site_id: user.societyId })
  setDefaultWarehouse({ ...getDemoRecord('WAREHOUSE', 'Main store') } as unknown as Warehouse)
  return user
}
