import { createRouter, createWebHashHistory } from 'vue-router'
import { reloadListsOnNewDay } from '@/common/society/LookUpList'
import { mountApp } from '@/common/ui/mountApp'
import { confirmRouteChanges } from '@/common/ui/dialogs/backHistory'
import { createRouteRecords } from './shell/routeRecords'
import Frame from './shell/views/Frame.vue'
import { VIEWS } from './views'

declare global {
  interface Window {
    /** Starts loading all files of a screen in parallel. The build adds this function to the page. */
    preloadScreen?: (path: string) => void
  }
}

const router = createRouter({
  history: createWebHashHistory(),
  routes: createRouteRecords(VIEWS),
  scrollBehavior: (to, from, saved) => saved ?? (to.path !== from.path && { top: 0 }),
})

confirmRouteChanges(router)
router.beforeEach(({ path }) => window.preloadScreen?.(path))
mountApp(Frame, router)
reloadListsOnNewDay()
