import type { Routes } from '../core/route'
import { documentRoutes } from './documents'
import { dutyRoutes } from './duty'
import { freezeRoutes } from './freezes'
import { providerRoutes } from './providers'
import { reminderRoutes } from './reminders'
import { sequenceRoutes } from './sequences'
import { templateRoutes } from './templates'
import { joined } from '../core/router'

export const settingsRoutes: Routes = joined({
  documentRoutes,
  dutyRoutes,
  freezeRoutes,
  providerRoutes,
  reminderRoutes,
  sequenceRoutes,
  templateRoutes,
})
