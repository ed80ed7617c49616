import { createRouter, createWebHashHistory } from 'vue-router'
import { renewDaily } from '@/common/society/lookUp'
import { mountApp } from '@/common/ui/mountApp'
import { guardRoutes } from '@/common/ui/dialogs/backHistory'
import { routeRecords } from './shell/routeRecords'
import Frame from './shell/views/Frame.vue'
import { VIEWS } from './views'

declare global {
  interface Window {
    /** Asks for all the files of a screen at once. The build puts it into the page's head. */
    preloadScreen?: (path: string) => void
  }
}

const router = createRouter({
  history: createWebHashHistory(),
  routes: routeRecords(VIEWS),
  scrollBehavior: (to, from, saved) => saved ?? (to.path !== from.path && { top: 0 }),
})

guardRoutes(router)
router.beforeEach(({ path }) => window.preloadScreen?.(path))
mountApp(Frame, router)
renewDaily()
