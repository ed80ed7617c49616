import type { Component } from 'vue'
import { createRouter, createWebHistory, type RouteRecordRaw } from 'vue-router'
import { refreshListsDaily } from '@/common/society/lookUp'
import { confirmRouteChanges } from '@/common/ui/dialogs/backHistory'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { mountApp } from '@/common/ui/mountApp'
import { startSession } from '@/vantix/frame/startSession'
import { COMMON, STOCK_CONSTANT } from '@/vantix/records/constants'
import type { StockScreen } from './contents'

declare module 'vue-router' {
  interface RouteMeta {
    stock?: StockScreen
  }
}

interface App {
  shell: Component
  screens: Record<string, StockScreen>
  /** Where every other address leads. */
  home: string
  formTypes: readonly string[]
  /** Whose read right lets a person in, if not that of the locations. */
  module?: string
}

const routeOf = ([key, screen]: [string, StockScreen]): RouteRecordRaw => ({
  path: `/${key}`,
  meta: { stock: screen },
  component: screen.view,
  props: screen.props,
})

/** Draws the stock or the purchase app. */
export function startApp({ shell, screens, home, formTypes, module }: App): void {
  COMMON.FIELD.TAG = STOCK_CONSTANT.FIELD.TAG
  COMMON.FORM_TYPES = formTypes

  const router = createRouter({
    history: createWebHistory('#!'),
    routes: [...Object.entries(screens).map(routeOf), { path: '/:unknown(.*)', redirect: () => `/${home}` }],
  })
  router.afterEach((to, from, failure) => !failure && to.path !== from.path && closeDialogs())
  confirmRouteChanges(router)
  mountApp(shell, router)
  refreshListsDaily()
  void startSession(undefined, module)
}
