import type { Routes } from '../core/route'
import { assetRegisterRoutes } from './assetRegister'
import { assetRoutes } from './assets'
import { categoryRoutes } from './categories'
import { checklistRoutes } from './checklists'
import { commentRoutes } from './comments'
import { escalationRoutes } from './escalations'
import { formRoutes } from './forms'
import { formWriteRoutes } from './formWrites'
import { instructionRuleRoutes } from './instructionRules'
import { instructionRoutes } from './instructions'
import { lifeCycleRoutes } from './lifeCycles'
import { locationRoutes } from './locations'
import { logBookRoutes } from './logBooks'
import { peopleRoutes } from './people'
import { pmCalendarRoutes } from './pmCalendar'
import { pmCopyRoutes } from './pmCopies'
import { pmRoutes } from './pms'
import { scheduleRoutes } from './schedules'
import { sequenceRoutes } from './sequences'
import { setupRoutes } from './setup'
import { siteRoutes } from './sites'
import { summaryRoutes } from './summary'
import { workOrderRoutes } from './workOrders'

export const maintenanceRoutes: Routes = {
  ...siteRoutes,
  ...setupRoutes,
  ...summaryRoutes,
  ...sequenceRoutes,
  ...peopleRoutes,
  ...categoryRoutes,
  ...formRoutes,
  ...formWriteRoutes,
  ...commentRoutes,
  ...locationRoutes,
  ...assetRoutes,
  ...assetRegisterRoutes,
  ...lifeCycleRoutes,
  ...pmRoutes,
  ...pmCopyRoutes,
  ...pmCalendarRoutes,
  ...scheduleRoutes,
  ...escalationRoutes,
  ...workOrderRoutes,
  ...logBookRoutes,
  ...instructionRoutes,
  ...instructionRuleRoutes,
  ...checklistRoutes,
}
