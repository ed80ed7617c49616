import { accountRoutes } from './accounts/routes'
import type { Routes } from './core/route'
import { fileRoutes } from './files/routes'
import { notificationRoutes } from './notifications/routes'

export const ROUTES: Routes = {
  ...accountRoutes,
  ...fileRoutes,
  ...notificationRoutes,
}
