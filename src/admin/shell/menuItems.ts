import type { MenuItem, MenuLink } from '@/common/ui/frame/menu'
import { isResidentRole, canOpen, MENU, type Target, type Viewer } from '../menu'
import { getScreenTitle } from '../routes'
import { isAvailable } from './LaunchersController'
import type { NavigationController } from './NavigationController'

/** The entries that a user's rights open and that lead somewhere. */
export function menuItems(viewer: Viewer, navigation: NavigationController): MenuItem[] {
  const isOffered = (target: Target) => (typeof target === 'string' ? canOpen(target, viewer) : isAvailable(target[0]))
  const linkTo = (target: Target): MenuLink =>
    typeof target === 'string'
      ? { title: getScreenTitle(target), path: target, again: navigation.broadcastEvent }
      : { title: target[1], launch: () => navigation.changeMod(target[0]) }

  return MENU.filter((entry) => entry.shown(viewer))
    .map(({ title, icon, to, residents = to, also }) => {
      return { title, icon, also, links: (isResidentRole(viewer) ? residents : to).filter(isOffered).map(linkTo) }
    })
    .filter(({ links }) => links.length)
}
