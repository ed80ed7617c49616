import type { Component } from 'vue'
import { createRouter, createWebHistory, type RouteRecordRaw } from 'vue-router'
import { reloadListsOnNewDay } from '@/common/society/LookUpList'
import { confirmRouteChanges } from '@/common/ui/dialogs/backHistory'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { mountApp } from '@/common/ui/mountApp'
import { startSession } from '@/vantix/frame/startSession'
import { COMMON, STOCK_CONSTANT } from '@/vantix/records/constants'
import type { StockScreen } from './menu'

declare module 'vue-router' {
  interface RouteMeta {
    stock?: StockScreen
  }
}

interface AppOptions {
  shell: Component
  screens: Record<string, StockScreen>
  /** The key of the screen that opens if the address belongs to no screen. */
  homeScreen: string
  formTypes: readonly string[]
  /** Users without the right to read this module's data get a warning. Default: "PPM_LOC" (locations). */
  module?: string
}

const toRoute = ([key, screen]: [string, StockScreen]): RouteRecordRaw => ({
  path: `/${key}`,
  meta: { stock: screen },
  component: screen.view,
  props: screen.props,
})

/** Starts the stock app or the purchase app. */
export function startApp({ shell, screens, homeScreen, formTypes, module }: AppOptions): void {
  COMMON.FIELD.TAG = STOCK_CONSTANT.FIELD.TAG
  COMMON.FORM_TYPES = formTypes

  const router = createRouter({
    history: createWebHistory('#!'),
    routes: [...Object.entries(screens).map(toRoute), { path: '/:unknown(.*)', redirect: () => `/${homeScreen}` }],
  })
  router.afterEach((to, from, failure) => !failure && to.path !== from.path && closeDialogs())
  confirmRouteChanges(router)
  mountApp(shell, router)
  reloadListsOnNewDay()
  void startSession(undefined, module)
}
