import { accountRoutes } from './accounts/routes'
import type { Routes } from './core/route'
import { fileRoutes } from './files/routes'
import { notificationRoutes } from './notifications/routes'
import { societyRoutes } from './society/routes'

export const ROUTES: Routes = {
  ...accountRoutes,
  ...fileRoutes,
  ...notificationRoutes,
  ...societyRoutes,
}
