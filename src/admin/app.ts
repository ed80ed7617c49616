import { createRouter, createWebHashHistory } from 'vue-router'
import { mountApp } from '@/common/ui/mountApp'
import { guardRoutes } from '@/common/ui/dialogs/backHistory'
import { routeRecords } from './shell/routeRecords'
import Frame from './shell/views/Frame.vue'
import { VIEWS } from './views'

const router = createRouter({
  history: createWebHashHistory(),
  routes: routeRecords(VIEWS),
  scrollBehavior: (to, from, saved) => saved ?? (to.path !== from.path && { top: 0 }),
})

guardRoutes(router)
mountApp(Frame, router)
