import type { MenuItem, MenuLink } from '@/common/ui/frame/menu'
import { isResidentRole, canOpen, MENU, type Target, type Viewer } from '../menu'
import { getScreenTitle } from '../routes'
import { isAppAvailable } from './LaunchersController'
import type { NavigationController } from './NavigationController'

export function createMenuItems(viewer: Viewer, navigation: NavigationController): MenuItem[] {
  const isTargetAvailable = (target: Target) =>
    typeof target === 'string' ? canOpen(target, viewer) : isAppAvailable(target[0])
  const createLink = (target: Target): MenuLink =>
    typeof target === 'string'
      ? { title: getScreenTitle(target), path: target, restart: navigation.broadcastEvent }
      : { title: target[1], openApp: () => navigation.changeMod(target[0]) }

  return MENU.filter((entry) => entry.isShown(viewer))
    .map(({ title, icon, targets, residentTargets = targets, relatedPaths }) => {
      return {
        title,
        icon,
        otherRoutes: relatedPaths,
        links: (isResidentRole(viewer) ? residentTargets : targets).filter(isTargetAvailable).map(createLink),
      }
    })
    .filter(({ links }) => links.length)
}
