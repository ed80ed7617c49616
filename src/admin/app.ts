import { createRouter, createWebHashHistory } from 'vue-router'
import { mountApp } from '@/common/screen/mountApp'
import { routeRecords } from './shell/routeRecords'
import Frame from './shell/views/Frame.vue'

const router = createRouter({
  history: createWebHashHistory(),
  routes: routeRecords(),
  scrollBehavior: (to, from, saved) => saved ?? (to.path !== from.path && { top: 0 }),
})

mountApp(Frame, router)
