import { createRouter, createWebHistory, type RouteRecordRaw } from 'vue-router'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { getActiveSite, isSiteSetUp } from '../api/AuthService'
import { getRedirectAddress } from '../frame/siteGuard'
import { HOME_SCREEN, SCREENS, SCREENS_WITHOUT_SITE, type Redirect, type Screen } from '../routes'

declare module 'vue-router' {
  interface RouteMeta {
    /** The key of the screen in `SCREENS`. */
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
    component: entry.view,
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
  router.beforeEach(getRedirectAddress)
  router.afterEach((to, from, failure) => !failure && to.path !== from.path && closeDialogs())

  /** Call this when the user's sites are loaded. Returns whether the open site is set up. */
  async function openSiteAndCheckSetUp(): Promise<boolean> {
    await router.isReady()
    const redirect = getRedirectAddress(router.currentRoute.value)
    if (redirect) await router.replace(redirect)
    // All data loaded from now on belongs to this site, so the address of another site reloads the page.
    router.afterEach((to, from, failure) => !failure && to.params.siteId !== from.params.siteId && location.reload())
    return isSiteSetUp(getActiveSite())
  }

  return { router, openSiteAndCheckSetUp }
}
