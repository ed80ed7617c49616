import { mountApp } from '@/common/ui/mountApp'
import { confirmRouteChanges } from '@/common/ui/dialogs/backHistory'
import { loadSite } from './frame/loadSite'
import { startSession } from './frame/startSession'
import { createSiteRouter } from './shell/createSiteRouter'
import PPMMenuDashboard from './shell/PPMMenuDashboard.vue'

const { router, openSiteAndCheckSetUp } = createSiteRouter()
confirmRouteChanges(router)
mountApp(PPMMenuDashboard, router)
void startSession({ openSiteAndCheckSetUp, loadSite })
