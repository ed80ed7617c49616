import { accountRoutes } from './accounts/routes'
import { complaintRoutes } from './complaints/routes'
import { staffComplaintRoutes } from './complaints/staff'
import type { Routes } from './core/route'
import { fileRoutes } from './files/routes'
import { labelRoutes } from './labels/routes'
import { maintenanceRoutes } from './maintenance/routes'
import { notificationRoutes } from './notifications/routes'
import { societyRoutes } from './society/routes'
import { technicianRoutes } from './technician/routes'

export const ROUTES: Routes = {
  ...accountRoutes,
  ...complaintRoutes,
  ...staffComplaintRoutes,
  ...fileRoutes,
  ...labelRoutes,
  ...maintenanceRoutes,
  ...notificationRoutes,
  ...societyRoutes,
  ...technicianRoutes,
}
