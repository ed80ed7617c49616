import type { IconNode } from 'lucide'

/** Has exactly one of `path`, `href` and `openApp`. */
export interface MenuLink {
  title: string
  /** A route of this app. */
  path?: string
  /** Another app, which opens in a new window. */
  href?: string
  /** Opens another app. Used instead of `href` if the app also needs data, such as the session. */
  openApp?: () => unknown
  /** Called when the person chooses the link although its screen is already open. */
  restart?: () => unknown
}

export interface MenuItem {
  title: string
  icon: IconNode
  /** Several links form a sub-menu. */
  links: MenuLink[]
  /**
   * The routes of screens that belong to this item but have no link in the menu, written as in the router. While such a
   * screen is open, this item is marked as current.
   */
  otherRoutes?: readonly string[]
  phoneOnly?: boolean
}

export interface MenuGroup {
  heading?: string
  items: MenuItem[]
}
