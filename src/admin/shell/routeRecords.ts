import type { RouteRecordRaw } from 'vue-router'
import { isBuilt, routeOf, ROUTES, type Path } from '../routes'

/** Signing in and switching accounts lead to these, so they pass on to the landing while they have no screen. */
const HOMES: Path[] = ['/dashboard', '/admin-dashboard', '/resident/user-dashboard']

export function routeRecords(): RouteRecordRaw[] {
  const records = (Object.keys(ROUTES) as Path[]).map((path) =>
    HOMES.includes(path) && !isBuilt(path)
      ? { path, redirect: '/login' }
      : { path, component: routeOf(path)[2] ?? (() => import('@/common/ui/NotBuilt.vue')) },
  )
  return [...records, { path: '/:unknown(.*)', redirect: ({ query }) => ({ path: '/login', query }) }]
}
