import type { RouteRecordRaw } from 'vue-router'
import type { LazyView } from '@/common/ui/unlistedScreen'
import type { Path } from '../routes'

export type Views = Record<Path, LazyView>

/** Any other address leads to the landing. */
export const createRouteRecords = (views: Record<string, LazyView>): RouteRecordRaw[] => [
  ...Object.entries(views).map(([path, component]) => ({ path, component })),
  { path: '/:unknown(.*)', redirect: ({ query }) => ({ path: '/login', query }) },
]
