import type { Routes } from '../core/route'
import { assetRoutes } from './assets'
import { categoryRoutes } from './categories'
import { escalationRoutes } from './escalations'
import { formRoutes } from './forms'
import { locationRoutes } from './locations'
import { peopleRoutes } from './people'
import { pmRoutes } from './pms'
import { siteRoutes } from './sites'
import { stockRoutes } from './stock'
import { workOrderRoutes } from './workOrders'

export const maintenanceRoutes: Routes = {
  ...siteRoutes,
  ...peopleRoutes,
  ...categoryRoutes,
  ...formRoutes,
  ...locationRoutes,
  ...assetRoutes,
  ...stockRoutes,
  ...pmRoutes,
  ...escalationRoutes,
  ...workOrderRoutes,
}
