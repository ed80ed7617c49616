import type { RouteRecordRaw } from 'vue-router'
import type { LazyView } from '@/common/ui/unlistedScreen'
import { ROUTES, type Path } from '../routes'

export type Views = Partial<Record<Path, LazyView>>

/** Only a route with a view has a name. That is how the shell knows what is built without importing the views. */
export function routeRecords(views: Views): RouteRecordRaw[] {
  const records = (Object.keys(ROUTES) as Path[]).map((path): RouteRecordRaw => {
    const component = views[path]
    if (component) return { path, name: path, component }
    return { path, component: () => import('@/common/ui/NotBuilt.vue') }
  })
  return [...records, { path: '/:unknown(.*)', redirect: ({ query }) => ({ path: '/login', query }) }]
}
