import { createMemoryHistory, createRouter } from 'vue-router'
import { setPageRequestSettings } from '@/common/http/request'
import type { Controller } from '@/common/screen/Controller'
import type { Role } from '@/common/session/sessionRecord'
import { signIn, started } from '@/common/testing/harness'
import { ROUTES } from '../routes'
import { httpRequestInterceptor } from '../services/httpRequestInterceptor'
import { LoginController } from '../shell/LoginController'
import { createRouteRecords } from '../shell/routeRecords'

const BLANK_VIEWS = Object.fromEntries(Object.keys(ROUTES).map((path) => [path, async () => ({})]))

export interface Opening {
  /** A role's demo account, or a user's id. Default: the administrator. */
  as?: Role | number
  /** In place of that account's own. */
  permissions?: string[]
  path?: string
}

/** Signs in and starts the shell at a path, with its start's replies in. Every route has a blank view. */
export async function openShell({ as = 'admin', permissions, path = '/login' }: Opening = {}) {
  signIn(as, permissions && { permissions })
  setPageRequestSettings(httpRequestInterceptor)
  const router = createRouter({ history: createMemoryHistory(), routes: createRouteRecords(BLANK_VIEWS) })
  await router.push(path)
  return started(new LoginController(router))
}

/** Starts a screen as the frame would, and waits for its first replies. */
export async function openScreen<T extends Controller>(Class: new (shell: LoginController) => T, opening?: Opening) {
  return started(new Class(await openShell(opening)))
}
