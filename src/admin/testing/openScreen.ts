import { createMemoryHistory, createRouter } from 'vue-router'
import { setPageRequestSettings } from '@/common/http/request'
import type { Controller } from '@/common/screen/Controller'
import type { Role } from '@/common/session/sessionRecord'
import { signIn, startController } from '@/common/testing/harness'
import { ROUTES } from '../routes'
import { httpRequestInterceptor } from '../services/httpRequestInterceptor'
import { LoginController } from '../shell/LoginController'
import { createRouteRecords } from '../shell/routeRecords'

const BLANK_VIEWS = Object.fromEntries(Object.keys(ROUTES).map((path) => [path, async () => ({})]))

export interface OpenOptions {
  /** A role's demo account, or a user's id. Default: the administrator. */
  as?: Role | number
  /** Replaces the permissions of the account. */
  permissions?: string[]
  path?: string
}

/** Signs in, starts the shell at a path, and waits for its first replies. The views of all routes are empty. */
export async function openShell({ as = 'admin', permissions, path = '/login' }: OpenOptions = {}) {
  signIn(as, permissions && { permissions })
  setPageRequestSettings(httpRequestInterceptor)
  const router = createRouter({ history: createMemoryHistory(), routes: createRouteRecords(BLANK_VIEWS) })
  await router.push(path)
  return startController(new LoginController(router))
}

/** Starts a screen's controller in the shell, and waits for its first replies. */
export async function openScreen<T extends Controller>(
  ScreenClass: new (shell: LoginController) => T,
  opening?: OpenOptions,
) {
  return startController(new ScreenClass(await openShell(opening)))
}
