import type { Routes } from '../core/route'
import { joinRouteTables } from '../core/router'
import { documentRoutes } from './serviceSettings'
import { dutyRoutes } from './duty'
import { freezeRoutes } from './freezes'
import { providerRoutes } from './providers'
import { sequenceRoutes } from './sequences'

export const settingsRoutes: Routes = joinRouteTables({
  documentRoutes,
  dutyRoutes,
  freezeRoutes,
  providerRoutes,
  sequenceRoutes,
})
