import type { IconNode } from 'lucide'

/** Has exactly one of `path`, `href` and `openApp`. */
export interface MenuLink {
  title: string
  /** A route of this app. */
  path?: string
  /** Another app, which opens in a new window. */
  href?: string
  /** Opens another app that needs more than an address. */
  openApp?: () => unknown
  /** Called when the person chooses the link although its screen is already open. */
  restart?: () => unknown
}

export interface MenuItem {
  title: string
  icon: IconNode
  /** Several links form a sub-menu. */
  links: MenuLink[]
  /** Paths of routes without a link, as declared in the router. On one of them, this item is marked as current. */
  otherRoutes?: readonly string[]
  phoneOnly?: boolean
}

export interface MenuGroup {
  heading?: string
  items: MenuItem[]
}
