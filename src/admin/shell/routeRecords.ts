import type { RouteRecordRaw } from 'vue-router'
import type { LazyView } from '@/common/ui/unlistedScreen'
import type { Path } from '../routes'

export type ViewsByPath = Record<Path, LazyView>

/**
 * The router's routes. An unknown address opens "/login". In this app, "/login" opens the home screen of the person's
 * role.
 */
export const createRouteRecords = (views: Record<string, LazyView>): RouteRecordRaw[] => [
  ...Object.entries(views).map(([path, component]) => ({ path, component })),
  { path: '/:unknown(.*)', redirect: ({ query }) => ({ path: '/login', query }) },
]
