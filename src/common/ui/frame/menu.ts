import type { IconNode } from 'lucide'

/** Has one of `path`, `href` and `launch`. */
export interface MenuLink {
  title: string
  /** A route of this app. */
  path?: string
  /** Another app, which opens in a new window. */
  href?: string
  /** Opens another app that needs more than an address. */
  launch?: () => unknown
  /** Runs when the link is chosen while its screen is on view. */
  again?: () => unknown
}

export interface MenuItem {
  title: string
  icon: IconNode
  /** Several make a sub-menu. */
  links: MenuLink[]
  /** Routes, as they are declared, that have no link but belong here. */
  also?: readonly string[]
  phoneOnly?: boolean
}

export interface MenuGroup {
  heading?: string
  items: MenuItem[]
}
