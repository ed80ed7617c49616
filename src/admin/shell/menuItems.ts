import type { IconNode } from 'lucide'
import { livesHere, MENU, type Target, type Viewer } from '../menu'
import { titleOf, type Path } from '../routes'
import { isAvailable, type App } from './LaunchersController'

export type MenuLink = { title: string; path: Path; app?: undefined } | { title: string; app: App; path?: undefined }

export interface MenuItem {
  title: string
  icon: IconNode
  links: MenuLink[]
}

const linkTo = (target: Target): MenuLink =>
  typeof target === 'string' ? { title: titleOf(target), path: target } : { title: target[1], app: target[0] }

/** The entries that a user's rights open and that lead somewhere. */
export function menuItems(viewer: Viewer, isBuilt: (path: Path) => boolean): MenuItem[] {
  const exists = (target: Target) => (typeof target === 'string' ? isBuilt(target) : isAvailable(target[0]))
  return MENU.filter((entry) => entry.shown(viewer))
    .map(({ title, icon, to, residents = to }) => {
      return { title, icon, links: (livesHere(viewer) ? residents : to).filter(exists).map(linkTo) }
    })
    .filter(({ links }) => links.length)
}
