import { createRouter, createWebHistory, type RouteRecordRaw } from 'vue-router'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { getActiveSite } from '../api/AuthService'
import { isSiteSetUp } from '../frame/session'
import { getRedirectForSite } from '../frame/siteGuard'
import { HOME_SCREEN, SCREENS, SCREENS_WITHOUT_SITE, type Redirect, type Screen } from '../routes'

declare module 'vue-router' {
  interface RouteMeta {
    /** The key of the route's screen. */
    screen?: string
  }
}

const SITE_PATH = '/site/:siteId(\\d+)'

function createRoute(base: string, screen: string, entry: Screen | Redirect): RouteRecordRaw {
  const path = `${base}/${screen}`
  if ('redirect' in entry)
    return { path, redirect: ({ params }) => `${base && `/site/${params.siteId}`}/${entry.redirect}` }
  return {
    path,
    meta: { screen },
    component: entry.loadView,
    props: ({ params: { siteId, ...values } }) => ({ ...values, ...entry.props }),
  }
}

export function createSiteRouter() {
  const router = createRouter({
    // A base that starts with "#" keeps the route in the hash. `createWebHashHistory` would warn about the "!".
    history: createWebHistory('#!'),
    routes: [
      ...Object.entries(SCREENS).map((entry) => createRoute(SITE_PATH, ...entry)),
      ...Object.entries(SCREENS_WITHOUT_SITE).map((entry) => createRoute('', ...entry)),
      { path: SITE_PATH, redirect: ({ params }) => `/site/${params.siteId}/${HOME_SCREEN}` },
      { path: '/:unknown(.*)', component: { render: () => null } },
    ],
  })
  router.beforeEach(getRedirectForSite)
  router.afterEach((to, from) => to.path !== from.path && closeDialogs())

  /** Puts the address before the guard again, now that the linked sites are known. */
  async function openUsableSite(): Promise<boolean> {
    await router.isReady()
    const redirect = getRedirectForSite(router.currentRoute.value)
    if (redirect) await router.replace(redirect)
    // What is loaded from here on belongs to this site, so an address of another one starts the page again.
    router.afterEach((to, from, failure) => !failure && to.params.siteId !== from.params.siteId && location.reload())
    return isSiteSetUp(getActiveSite())
  }

  return { router, openUsableSite }
}
